// The legacy build: the web view of a tablet may be years behind the newest browser.
import { getDocument, GlobalWorkerOptions } from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url'
import dingbats from 'pdfjs-dist/standard_fonts/FoxitDingbats.pfb?url'
import symbols from 'pdfjs-dist/standard_fonts/FoxitSymbol.pfb?url'
import jbig2 from 'pdfjs-dist/wasm/jbig2.wasm?url'
import openjpeg from 'pdfjs-dist/wasm/openjpeg.wasm?url'
import { isDeviceShell } from '@/js/utils/platform'

GlobalWorkerOptions.workerSrc = workerUrl

/** The decoders of scanned pages and the fonts that no device has, fetched when a document needs them. */
const FILES: Record<string, string> = {
  'jbig2.wasm': jbig2,
  'openjpeg.wasm': openjpeg,
  'FoxitDingbats.pfb': dingbats,
  'FoxitSymbol.pfb': symbols,
}

class BundledFiles {
  async fetch({ filename }: { filename: string }) {
    const url = FILES[filename]
    const reply = url ? await fetch(url) : undefined
    if (!reply?.ok) throw new Error(`${filename} cannot be loaded`)
    return new Uint8Array(await reply.arrayBuffer())
  }
}

/** An address, or the content. */
export type PdfSource = string | ArrayBuffer | Uint8Array

export const openPdf = (source: PdfSource) =>
  getDocument({
    // A copy, since the worker takes the bytes away from their owner.
    ...(typeof source === 'string' ? { url: source } : { data: source.slice(0) }),
    // A document is outside input: nothing of it is ever run as script.
    isEvalSupported: false,
    // The Android shell, which fetches the ERP's files, cannot be relied on for a part of one.
    disableRange: isDeviceShell,
    BinaryDataFactory: BundledFiles,
  })
