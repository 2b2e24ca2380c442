import type { OrdenCarga } from '@tillora/common/sales/expedicion'
import { onScopeDispose, shallowReactive } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import type { ReadingOutcome } from '@/components/common/reading/useLastReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { tellStillWaiting, useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { subjectOfPale } from '../ordenCarga'
import type { PaleReading } from './lookUpPale'
import type { Outcome } from './useOutcome'

/** Readings are dealt with in the order of their arrival. `handle` gives whether the pallet was taken. */
export function usePaleReadings(
  { lastReading }: Outcome,
  handle: (reading: PaleReading) => Promise<unknown>,
) {
  const erp = useErpCall() // Its own, since readings do not wait while the page loads again.
  const { inTurn, dropWaiting, pending } = useReadingQueue(erp)
  /** By their codes: ends the turn of a reading, although what it has begun may go on. Undefined before its turn. */
  const turns = new Map<string, (() => void) | undefined>()

  async function run(reading: PaleReading, shown: ReadingOutcome) {
    shown.state = (await handle(reading)) ? 'accepted' : 'refused'
  }

  function read(reading: PaleReading) {
    const { codigo } = reading
    if (turns.has(codigo)) return tellStillWaiting(codigo)
    turns.set(codigo, undefined)
    const shown = shallowReactive<ReadingOutcome>({ codigo, state: 'waiting' })
    lastReading.value = shown
    const takeTurn = () =>
      new Promise<void>((resolve, reject) => {
        turns.set(codigo, resolve)
        run(reading, shown)
          .finally(() => turns.delete(codigo))
          .then(resolve, reject)
      })
    inTurn(takeTurn)(codigo)
  }

  /** Loads the pallet that was read. Gives what `load` does, also when that comes after the next readings. */
  async function loadOnto(
    orden: OrdenCarga,
    { codigo }: PaleReading,
    load: (steps: ErpSteps) => Promise<boolean>,
  ) {
    let loading: Promise<boolean> | undefined
    await erp.operation(steps => (loading = load(steps)), {
      what: `${t('common.pallet')} ${codigo}`,
      subject: subjectOfPale(orden, codigo),
    })
    if (!loading) refuseReading(codigo)
    turns.get(codigo)?.()
    return loading
  }

  let closePreloader: (() => void) | undefined
  /** For a reading that shows a popup, which would lie under the preloader. What waits for it still comes after it. */
  function stopWaiting() {
    closePreloader?.()
    closePreloader = undefined
  }
  onScopeDispose(stopWaiting)

  /** Back has taken the preloader away: whoever goes back once more waits no longer. */
  let isImpatient = false

  /** Once the readings so far have ended, or the user waits no longer for them. Later ones wait for it. */
  function afterReadings(work: () => unknown) {
    function goOnAtOnce() {
      dropWaiting()
      for (const [codigo, endTurn] of turns) if (!endTurn) turns.delete(codigo)
      lastReading.value = null
      return work()
    }
    if (pending.value && isImpatient) return goOnAtOnce()
    if (pending.value)
      closePreloader ??= openPreloader(
        undefined,
        button => {
          closePreloader = undefined
          isImpatient = button === undefined
          if (!isImpatient) void goOnAtOnce()
        },
        { makesWay: true },
      )
    inTurn(() => {
      isImpatient = false
      stopWaiting()
      return work()
    })('')
  }

  return { read, loadOnto, afterReadings, stopWaiting, pending }
}
