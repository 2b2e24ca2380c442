import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasmUrl from 'zxing-wasm/reader/zxing_reader.wasm?url'

let decoder: BarcodeDetector | undefined

/** Left to itself the library fetches its code from the internet, which a packing house may not reach. */
export async function loadDecoder() {
  if (decoder) return decoder
  const reply = await fetch(wasmUrl)
  if (!reply.ok) throw new Error(`The decoder cannot be loaded (${reply.status})`)
  await prepareZXingModule({ overrides: { wasmBinary: await reply.arrayBuffer() }, fireImmediately: true })
  return (decoder = new BarcodeDetector())
}
