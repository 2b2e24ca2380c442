/*
 * Keeps the pages of a document in step with its source. Each change of the source, and each
 * `retry`, aborts the load before it and starts another; the signal is checked after every wait,
 * so a late result cannot replace a newer one. `state` tells an empty list that is still loading
 * from one that failed.
 */
import type { PDFPageProxy } from 'pdfjs-dist'
import { ref, shallowRef, watch } from 'vue'
import { logError } from '@/js/utils/log'
import type { PdfSource } from './openPdf'

/** The pages of a document, which is dropped together with its viewer. */
export function usePdfPages(sourceOf: () => PdfSource | null | undefined) {
  const pages = shallowRef<PDFPageProxy[]>([])
  const state = ref<'ready' | 'loading' | 'failed'>('ready')
  const attempt = ref(0)

  async function load(source: PdfSource, dropped: AbortSignal) {
    const { openPdf } = await import('./openPdf')
    // The source may have changed during the import; then the document is not opened at all.
    dropped.throwIfAborted()
    const task = openPdf(source)
    // The listener outlives the load, so the next cleanup also releases a document whose pages are
    // already shown.
    dropped.addEventListener('abort', () => void task.destroy())
    const pdf = await task.promise
    return Promise.all(Array.from({ length: pdf.numPages }, (_, index) => pdf.getPage(index + 1)))
  }

  watch(
    [sourceOf, attempt],
    async ([source], _, onCleanup) => {
      const drop = new AbortController()
      onCleanup(() => drop.abort())
      pages.value = []
      state.value = source ? 'loading' : 'ready'
      if (!source) return

      // Errors after an abort are expected and not logged. In either case `loaded` becomes
      // undefined.
      const loaded = await load(source, drop.signal).catch(
        error => void (drop.signal.aborted || logError(error)),
      )
      if (drop.signal.aborted) return
      pages.value = loaded ?? []
      state.value = loaded ? 'ready' : 'failed'
      if (!loaded) drop.abort() // The reader leaves a refusal unread, and its connection open.
    },
    { immediate: true },
  )

  return { pages, state, retry: () => attempt.value++ }
}
