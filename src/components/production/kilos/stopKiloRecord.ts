import dayjs from 'dayjs'
import { alertRefusal, type ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import {
  callCreateNewProductionLineArticleUsed,
  callProductionLineArticleUsed,
  callRemoveProductionLineArticleUsed,
} from '@/js/services/production/rawMaterial'
import { describeRecord, tracesOf, type Stop } from './kiloRecords'
import { savingOptions } from './kiloSavingOptions'

export async function findTraces(stop: Stop) {
  const { LineaProduccion, FechaInicioProduccion } = stop.closed
  const days = new Set([stop.listedOn, dayjs(FechaInicioProduccion).startOf('day').toISOString()])
  const lists = await Promise.all(
    [...days].map(day => callProductionLineArticleUsed(LineaProduccion.Id, day)),
  )
  return tracesOf(stop, lists.flat())
}

/**
 * Removes the open record and creates the closed one, or else the open one again. Undefined when the ERP may hold
 * neither by our doing.
 */
export async function stopKiloRecord(steps: ErpSteps, stop: Stop) {
  const { open, closed, isRemoved } = stop
  const creating = { ...savingOptions(), reload() {}, counts: 'inOperation' } as const
  const silently = { preloader: creating.preloader, tellFailure() {}, onRefused() {} }
  const lookAgain = () => steps.read(() => findTraces(stop), silently)

  let isRefused = false
  const removal =
    isRemoved ||
    (await steps.write(() => callRemoveProductionLineArticleUsed([open]), {
      what: t('production.kilos.stop.removeOpen', { record: describeRecord(open) }),
      preloader: creating.preloader,
      reload() {},
      onRefused(refusal) {
        isRefused = true
        alertRefusal(refusal)
      },
    }))
  if (!removal) {
    const traces = await lookAgain()
    if (traces?.open) return 'untouched'
    // Refused at the first try, it was somebody else who has removed it.
    return traces && isRefused && isRemoved === undefined ? 'gone' : undefined
  }

  const asClosed = { ...creating, what: describeRecord(closed) }
  if (await steps.write(() => callCreateNewProductionLineArticleUsed([closed]), asClosed)) return 'closed'
  const traces = await lookAgain()
  if (!traces) return
  if (traces.isClosed) return 'closed'

  const asListed = {
    ...open,
    Id: 0 as const,
    LineaProduccion: closed.LineaProduccion,
    FechaFinProduccion: null,
  }
  const what = t('production.kilos.stop.reopen', { record: describeRecord(open) })
  const reopening = { ...creating, ...silently, what }
  return (
    (await steps.write(() => callCreateNewProductionLineArticleUsed([asListed]), reopening)) && 'reopened'
  )
}
