/*
 * Takes a picture with Capacitor's camera plugin, or picks one from the photos, and gives the web
 * path to load it from.
 */
import { Camera, CameraResultType, CameraSource } from '@capacitor/camera'
import type { CameraPictures } from '../cameraPictures'

export const cameraPictures: CameraPictures = {
  async take({ source, ...size }) {
    const { webPath } = await Camera.getPhoto({
      ...size,
      source: source === 'camera' ? CameraSource.Camera : CameraSource.Photos,
      resultType: CameraResultType.Uri,
      allowEditing: false,
      correctOrientation: true,
    })
    // The plugin's type leaves webPath optional, and the caller is promised a path.
    if (!webPath) throw new Error('The camera gave no picture')
    return webPath
  },
}
