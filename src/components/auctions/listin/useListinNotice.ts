/*
 * Holds the one sheet on which the listing page shows results, and the sound that goes with a
 * reading. Every message goes through `tell`, so a later one replaces an earlier one together with
 * its timer.
 */
import type { InfoSheetState } from '@tillora/common/infoSheetState'
import { onScopeDispose, reactive } from 'vue'
import { useSound } from '@/composables/useSound'
import { t } from '@/js/i18n'
import { bloqueoOf, type Blockable } from '../rules/bloqueos'

const READING_MS = 1500

const READINGS = {
  found: {
    title: 'alhondiga.auctions.info.correctReadingBatch',
    state: 'ENTER',
    sound: 'media/PartidaCargada.mp3',
  },
  unavailable: {
    title: 'alhondiga.auctions.info.incorrectReadingBatch',
    state: 'CAUTION',
    sound: 'media/PartidaNoDisponible.mp3',
  },
  failed: { title: 'common.error', state: 'ERROR', sound: 'media/ErrorCargaPartida.mp3' },
} as const

export type ListinNotice = ReturnType<typeof useListinNotice>

/** The result sheet of the listing page. */
export function useListinNotice() {
  const sheet = reactive({ opened: false, state: 'DEFAULT' as InfoSheetState, title: '', subtitle1: '' })
  // Read through the getter by `useSound`, so it must be set before `play` is called.
  let soundUrl = ''
  const { play } = useSound(() => soundUrl)
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  /** Without a time it stays until it is tapped away. */
  function tell(state: InfoSheetState, title: string, subtitle1: string, ms?: number) {
    // Otherwise the timer of an earlier message would close this one too soon.
    clearTimeout(timer)
    Object.assign(sheet, { opened: true, state, title, subtitle1 })
    // A time of 0 counts as none, and the sheet stays open.
    if (ms) timer = setTimeout(() => (sheet.opened = false), ms)
  }

  function tellReading(outcome: keyof typeof READINGS, message: string) {
    const { state, title, sound } = READINGS[outcome]
    soundUrl = sound
    void play()
    tell(state, t(title), message, READING_MS)
  }

  /** Tells what stands against an article or a customer, and whether that forbids choosing it. */
  function checkBlocks(item: Blockable | null) {
    const bloqueo = item && bloqueoOf(item)
    // A block that does not refuse shows as a caution and still gives false, so the choice goes
    // ahead. With null, or without a block, the sheet is left as it was.
    if (bloqueo) tell(bloqueo.refuses ? 'ERROR' : 'CAUTION', t(bloqueo.nameKey), bloqueo.motivo)
    return !!bloqueo?.refuses
  }

  return { sheet, tell, tellReading, checkBlocks }
}
