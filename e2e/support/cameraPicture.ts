/*
 * Draws a bar or QR code in the middle of one video frame and writes it as an uncompressed
 * YUV4MPEG2 file. The writer's WebAssembly is read from disk on import, before the first symbol is
 * made.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'

const WIDTH = 1280
const HEIGHT = 720
const BAR_HEIGHT = 200

const wasm = readFileSync(createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm'))
prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(wasm).buffer } })

/** A film of one frame, a label on light grey, in the form that Chromium's fake camera plays. */
export async function writeCameraPicture(file: string, text: string, format: 'QRCode' | 'Code128') {
  const { data, width, height } = (await writeBarcode(text, { format })).symbol
  const dotWidth = format === 'QRCode' ? 12 : 4
  const dotHeight = format === 'QRCode' ? 12 : BAR_HEIGHT / height

  const brightness = Buffer.alloc(WIDTH * HEIGHT, 200)
  for (let y = 0; y < HEIGHT; y++)
    for (let x = 0; x < WIDTH; x++) {
      // With 25 columns of 12 dots, x = 640 gives column 12, the middle one. A row outside the
      // symbol reads undefined, but a column outside would read a neighbouring row, hence its
      // check.
      const column = Math.floor((x - WIDTH / 2) / dotWidth + width / 2)
      const row = Math.floor((y - HEIGHT / 2) / dotHeight + height / 2)
      if (column >= 0 && column < width && data[row * width + column] === 0) brightness[y * WIDTH + x] = 40
    }
  // Two quarter-size colour planes, both at the neutral 128.
  const noColour = Buffer.alloc(brightness.length / 2, 128)
  const header = Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420jpeg\nFRAME\n`)
  writeFileSync(file, Buffer.concat([header, brightness, noColour]))
}
