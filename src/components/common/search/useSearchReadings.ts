import { computed, nextTick, ref } from 'vue'
import type { ReadingInText } from '@/components/common/reading/listeningField'
import { takerInFront, useReadings } from '@/components/common/reading/readingPlaces'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { t } from '@/js/i18n'
import type { SearchProps } from './searchTypes'
import type { Search } from './useSearch'
import type { SearchChoice } from './useSearchChoice'
import type { useSearchInput } from './useSearchInput'

interface Screen {
  root: () => Element | null
  openScanner: () => unknown
  /** For a screen that looks the code up by itself. */
  onCode: (code: string) => void
  /** False when the scanner closes without a reading. */
  onScanner: (opened: boolean) => void
}

/** The codes for a search field: from its own scanner, or from a hardware scanner anywhere on its page. */
export function useSearchReadings<T>(
  props: SearchProps<T>,
  { text, selection, isLocked, isListOpen, choose, clear }: SearchChoice<T>,
  givenUp: Search<T>['givenUp'],
  { hasFocus, validate }: Pick<ReturnType<typeof useSearchInput>, 'hasFocus' | 'validate'>,
  { root, openScanner, onCode, onScanner }: Screen,
) {
  const isScannerOpen = ref(false)
  let hasRead = false

  const scannerOptions = computed(() => {
    const { showInputButton, barcodeSearchPrefix, takesSerialNumber, ...options } = props.qrSearchParams!
    return options
  })

  async function searchRead(code: string, isScanned: boolean, prefix = '') {
    if (!code) return
    // After a scan into the field the next one comes there too, unless something was found.
    const refocus = hasFocus.value && props.autoFocusOnEmptySearchResult
    text.value = prefix + code
    await validate({ isScanned, refocus, code })
  }

  function takeCode(code: string) {
    if (props.dontQrSelect) return onCode(code)
    return searchRead(code, true, props.qrSearchParams!.barcodeSearchPrefix)
  }

  const hasScanner = () => props.qrSearchShow && !props.disabledQr

  let newest = Symbol()

  /** What a hardware scanner reads counts as read by the field's own scanner. */
  async function take(codigo: string) {
    const before = selection.value
    if (isLocked.value && props.takesReadings === true) {
      // The code has waited for the choice here, which may have opened the next field.
      const next = takerInFront()?.take
      if (next && next !== takeReading) return next(codigo)
      return refuseReading(codigo, t('codeScanner.info.clearChoiceFirst'))
    }
    if (isListOpen.value) return refuseReading(codigo, t('codeScanner.info.closeThisFirst'))
    // Or the screen could send it while the new one is looked up.
    const isReported = props.takesReadings !== 'inPlace'
    if (before) clear(isReported)
    const turn = (newest = Symbol())
    await (hasScanner() ? takeCode(codigo) : searchRead(codigo, !props.endPointForCodeSearch))
    await nextTick() // The screen may take the choice out again, ready for the next.
    if (isListOpen.value || newest !== turn) return
    if (before && !selection.value && props.takesReadings !== 'next') choose(before, isReported)
    else if (!isLocked.value && text.value.endsWith(codigo)) text.value = ''
  }

  /** The field has one text and one choice: each reading waits for the one before, unless the user gives that up. */
  const takeReading = useReadingQueue().inTurn(codigo => Promise.race([take(codigo), givenUp()]), 'field')
  useReadings(() => (props.takesReadings && !props.disabled ? root() : null), takeReading)

  return {
    isScannerOpen,
    scannerOptions,

    EventOpenScanner() {
      isScannerOpen.value = true
      onScanner(true)
      openScanner()
    },
    EventScannerClosed() {
      if (!hasRead) onScanner(false)
      isScannerOpen.value = hasRead = false
    },
    EventCodeRead(code: string) {
      hasRead ||= !!code
      void takeCode(code)
    },
    EventNumeroSerie(serial: string) {
      hasRead ||= !!serial
      void searchRead(serial, false)
    },
    /** The hardware scanner has written into the field itself. */
    EventReading(event: CustomEvent<ReadingInText>) {
      const { codigo, isWantedElsewhere } = event.detail
      if (!hasScanner() && isWantedElsewhere) return
      event.preventDefault()
      takeReading(codigo)
    },
  }
}
