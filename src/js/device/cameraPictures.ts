import { onDevice } from './onDevice'
import { failIfToldTo, note, pretend } from './pretend'

export interface PictureOptions {
  source: 'camera' | 'gallery'
  quality: number
  /** The picture is made to fit these, and turned upright. */
  width: number
  height: number
}

export interface CameraPictures {
  /** The address of one JPEG. Cancelling is a failure. */
  take(options: PictureOptions): Promise<string>
}

const pretended: CameraPictures = {
  async take(options) {
    note('cameraPictures', options)
    failIfToldTo('camera')
    const canvas = Object.assign(document.createElement('canvas'), { width: 480, height: 360 })
    const pen = canvas.getContext('2d')!
    pen.fillStyle = 'darkgreen'
    pen.fillRect(0, 0, canvas.width, canvas.height)
    pen.fillStyle = 'orange'
    pen.arc(100 + Math.random() * 280, 180, 80, 0, 2 * Math.PI)
    pen.fill()
    return canvas.toDataURL('image/jpeg')
  },
}

/** Undefined in a browser, where a file input does the work. */
export const cameraPictures = pretend ? pretended : onDevice('cameraPictures')
