import dayjs from 'dayjs'
import type { ErpSteps } from '@/composables/useErpCall'
import {
  callCreateNewProductionLineArticleUsed,
  callProductionLineArticleUsed,
  callRemoveProductionLineArticleUsed,
} from '@/js/services/production/rawMaterial'
import { tracesOf, type Stop } from './kiloRecords'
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
 * neither.
 */
export async function stopKiloRecord(steps: ErpSteps, stop: Stop) {
  const { open, closed, isRemoved } = stop
  const creating = { ...savingOptions(), reload() {}, counts: 'inOperation' } as const
  const silently = { preloader: creating.preloader, reload() {}, tellFailure() {}, onRefused() {} }
  // Sent as a write is, since it must go on when the page has been left.
  const lookAgain = async () => (await steps.write(() => findTraces(stop), silently))?.reply

  const removal =
    isRemoved ||
    (await steps.write(() => callRemoveProductionLineArticleUsed([open]), {
      preloader: creating.preloader,
      reload() {},
    }))
  if (!removal) return (await lookAgain())?.open && 'untouched'

  if (await steps.write(() => callCreateNewProductionLineArticleUsed([closed]), creating)) return 'closed'
  const traces = await lookAgain()
  if (!traces) return
  if (traces.isClosed) return 'closed'

  const asListed = {
    ...open,
    Id: 0 as const,
    LineaProduccion: closed.LineaProduccion,
    FechaFinProduccion: null,
  }
  const reopening = { ...creating, ...silently }
  return (
    (await steps.write(() => callCreateNewProductionLineArticleUsed([asListed]), reopening)) && 'reopened'
  )
}
