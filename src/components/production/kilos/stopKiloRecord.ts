import { verdictOf } from '@tillora/common/respuesta'
import dayjs from 'dayjs'
import { alertRefusal, type ErpSteps } from '@/composables/useErpCall'
import {
  callCreateNewProductionLineArticleUsed,
  callProductionLineArticleUsed,
  callRemoveProductionLineArticleUsed,
} from '@/js/services/production/rawMaterial'
import { tracesOf, type Stop } from './kiloRecords'
import { savingOptions } from './kiloSavingOptions'

/** `inDoubt`: the ERP may hold neither record, so the stop must not be forgotten. */
type Outcome = 'closed' | 'untouched' | 'reopened' | 'inDoubt'

/** The page reloads once, when the stop has ended. */
const stepOptions = () => ({ preloader: savingOptions().preloader, reload() {} })
const silently = { tellFailure() {}, onRefused() {} }

/** Undefined when the ERP does not answer. Sent as a write is, since it must go on when the page has been left. */
export async function lookFor(steps: ErpSteps, stop: Stop, options = {}) {
  const { LineaProduccion, FechaInicioProduccion } = stop.closed
  const days = new Set([stop.listedOn, dayjs(FechaInicioProduccion).startOf('day').toISOString()])
  const call = () => Promise.all([...days].map(day => callProductionLineArticleUsed(LineaProduccion.Id, day)))
  const lists = await steps.write(call, { ...stepOptions(), ...options })
  return lists && tracesOf(stop, lists.reply.flat())
}

/** Removes the open record, unless it `isRemoved` already, and creates the closed one, or else the open one again. */
export async function stopKiloRecord(steps: ErpSteps, stop: Stop, isRemoved: boolean): Promise<Outcome> {
  const { open, closed } = stop
  if (!isRemoved) {
    const removal = await steps.write(
      async () => ({ verdict: verdictOf(await callRemoveProductionLineArticleUsed([open])) }),
      stepOptions(),
    )
    if (!removal) return (await lookFor(steps, stop, silently))?.open ? 'untouched' : 'inDoubt'
    if (removal.reply.verdict?.Valor === false) {
      alertRefusal(removal.reply.verdict)
      return 'untouched'
    }
  }

  if (
    await steps.write(() => callCreateNewProductionLineArticleUsed([closed]), {
      ...savingOptions(),
      ...stepOptions(),
    })
  )
    return 'closed'
  const traces = await lookFor(steps, stop, silently)
  if (!traces) return 'inDoubt'
  if (traces.isClosed) return 'closed'

  const asListed = {
    ...open,
    Id: 0 as const,
    LineaProduccion: closed.LineaProduccion,
    FechaFinProduccion: null,
  }
  const isReopened = await steps.write(() => callCreateNewProductionLineArticleUsed([asListed]), {
    ...stepOptions(),
    ...silently,
  })
  return isReopened ? 'reopened' : 'inDoubt'
}
