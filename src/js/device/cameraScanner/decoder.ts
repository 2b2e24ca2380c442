import { BarcodeDetector, prepareZXingModule, purgeZXingModule } from 'barcode-detector/ponyfill'
import wasmUrl from 'zxing-wasm/reader/zxing_reader.wasm?url'

// Left to itself the library fetches this file from the internet, which a packing house may not reach.
const overrides = { locateFile: () => wasmUrl }

export async function loadDecoder() {
  try {
    await prepareZXingModule({ overrides, fireImmediately: true })
  } catch (error) {
    purgeZXingModule() // Or the failure would be remembered, and the next opening not try again.
    throw error
  }
  return new BarcodeDetector()
}
