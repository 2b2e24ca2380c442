import { verdictOf } from '@tillora/common/respuesta'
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
 * Removes the open record and creates the closed one, or else the open one again. Undefined when the removal
 * was not accepted, and when the ERP may hold neither by our doing.
 */
export async function stopKiloRecord(steps: ErpSteps<true>, stop: Stop) {
  const { open, closed, isRemoved } = stop
  const creating = savingOptions()
  const silently = { preloader: creating.preloader, tellFailure() {}, onRefused() {} }
  const readTraces = () => steps.read(() => findTraces(stop), silently)

  let isRefused = false
  const removal =
    isRemoved ||
    (await steps.write(() => callRemoveProductionLineArticleUsed([open]), {
      what: t('production.kilos.stop.removeOpen', { record: describeRecord(open) }),
      preloader: creating.preloader,
      async look() {
        const traces = await readTraces()
        return traces && !traces.open
      },
      onRefused(refusal) {
        isRefused = true
        alertRefusal(refusal)
      },
    }))
  // Refused at the first try, it may be somebody else who has removed it.
  if (!removal && isRefused && isRemoved === undefined && !((await readTraces()) ?? { open }).open)
    return 'gone'
  if (!removal) return

  let isClosed: boolean | undefined = false
  const creation = await steps.write(() => callCreateNewProductionLineArticleUsed([closed]), {
    ...creating,
    what: describeRecord(closed),
    look: async () => (isClosed = (await readTraces())?.isClosed),
  })
  if (creation) return 'closed'
  if (isClosed === undefined) return

  const asListed = {
    ...open,
    Id: 0 as const,
    LineaProduccion: closed.LineaProduccion,
    FechaFinProduccion: null,
  }
  /** Nowhere in the ERP, it has to be tried again, whatever the reason. */
  async function reopen() {
    const reply = await callCreateNewProductionLineArticleUsed([asListed]).catch(() => undefined)
    if (reply === undefined || verdictOf(reply)?.Valor === false)
      throw new Error('The record is neither open nor closed')
    return reply
  }
  const reopening = await steps.write(reopen, {
    ...silently,
    what: t('production.kilos.stop.reopen', { record: describeRecord(open) }),
    look: async () => !!(await readTraces())?.open || undefined,
  })
  return reopening && 'reopened'
}
