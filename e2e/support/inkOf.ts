import type { Locator } from '@playwright/test'

/** Of a picture or canvas: the shares of dark and of white pixels, and how far down the dark ones lie. */
export const inkOf = (picture: Locator) =>
  picture.evaluate(async (source: HTMLImageElement | HTMLCanvasElement) => {
    if ('decode' in source) await source.decode()
    const bitmap = await createImageBitmap(source)
    const { width, height } = bitmap
    const context = new OffscreenCanvas(width, height).getContext('2d')!
    context.drawImage(bitmap, 0, 0)
    const { data } = context.getImageData(0, 0, width, height)

    let [dark, white, rows] = [0, 0, 0]
    for (let pixel = 0; pixel < width * height; pixel++) {
      const [green, alpha] = [data[pixel * 4 + 1]!, data[pixel * 4 + 3]!]
      if (alpha && green > 240) white++
      if (alpha && green < 80) [dark, rows] = [dark + 1, rows + pixel / width]
    }
    return { dark: dark / (width * height), white: white / (width * height), centre: rows / dark / height }
  })
