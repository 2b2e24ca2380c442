/*
 * Encodes an image as a PNG file, asking a callback for the colour of each pixel. The raw rows are
 * filled first, then compressed and wrapped in chunks.
 */
import { crc32, deflateSync } from 'node:zlib'

export type Color = [red: number, green: number, blue: number, ...alpha: number[]]

const uint32 = (value: number) => Buffer.from(value.toString(16).padStart(8, '0'), 'hex')

function chunk(type: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(type), data])
  // The checksum covers the type and the data, but not the length.
  return Buffer.concat([uint32(data.length), body, uint32(crc32(body))])
}

export function png(width: number, height: number, colorAt: (x: number, y: number) => Color) {
  // The first pixel decides for the whole image, so `colorAt` must return equally many channels
  // everywhere. With 3 channels and a width of 2, a row takes 7 bytes.
  const channels = colorAt(0, 0).length
  const rowLength = 1 + width * channels // Each row begins with its filter, 0 for none.
  const rows = Buffer.alloc(rowLength * height)
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) rows.set(colorAt(x, y), y * rowLength + 1 + x * channels)

  const eightBitRgb = Buffer.from([8, channels === 4 ? 6 : 2, 0, 0, 0])
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', Buffer.concat([uint32(width), uint32(height), eightBitRgb])),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
