/*
 * Turns a photo from the camera plugin or a chosen file into a data URL that a contract can hold
 * as a picture.
 */
import { cameraPictures, type PictureOptions } from '@/js/device/cameraPictures'

export async function takePicture(source: PictureOptions['source']) {
  const image = new Image()
  image.src = await cameraPictures!.take({ source, quality: 100, width: 1080, height: 1920 })
  // The natural width and height used below are known only once the image has loaded.
  await image.decode()
  const canvas = Object.assign(document.createElement('canvas'), {
    width: image.naturalWidth,
    height: image.naturalHeight,
  })
  // Drawing it again yields a JPEG, whatever format the source delivered.
  canvas.getContext('2d')!.drawImage(image, 0, 0)
  return canvas.toDataURL('image/jpeg')
}

/** Undefined for anything but JPEG and PNG, which would reach the ERP as an empty picture. */
export async function readPicture(file: File) {
  if (!['image/jpeg', 'image/png'].includes(file.type)) return
  const reader = new FileReader()
  // The promise's own resolve and reject serve as the reader's handlers, so a failed read rejects.
  await new Promise((onload, onerror) => Object.assign(reader, { onload, onerror }).readAsDataURL(file))
  return reader.result as string
}
