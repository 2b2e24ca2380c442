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
  const { LineaProduccion, FechaInicioProduccion, FechaFinProduccion } = stop.closed
  const ownDays = [FechaInicioProduccion, FechaFinProduccion].map(at =>
    dayjs(at).startOf('day').toISOString(),
  )
  const days = new Set([stop.listedOn, ...ownDays])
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

  let isGone = false
  const removal =
    isRemoved ||
    (await steps.write(() => callRemoveProductionLineArticleUsed([open]), {
      what: t('production.kilos.stop.removeOpen', { record: describeRecord(open) }),
      preloader: creating.preloader,
      async look() {
        const traces = await readTraces()
        return traces && (!traces.open || undefined)
      },
      async onRefused(refusal) {
        isGone = !((await readTraces()) ?? { open }).open
        if (!isGone || isRemoved === undefined) alertRefusal(refusal)
      },
    }))
  if (!removal && !isGone) return
  // At the first try it is somebody else who has removed it, later the try before: then it still has to be closed.
  if (!removal && isRemoved === undefined) return 'gone'

  let isInDoubt = false
  const creation = await steps.write(() => callCreateNewProductionLineArticleUsed([closed]), {
    ...creating,
    what: describeRecord(closed),
    async look() {
      isInDoubt = true
      return (await readTraces())?.isClosed || undefined
    },
  })
  if (creation) return 'closed'
  if (isInDoubt) return // It may still come, and the kilos would count twice.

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
