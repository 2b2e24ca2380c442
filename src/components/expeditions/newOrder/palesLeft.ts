import type { LineaExpedicion } from '@tillora/common/sales/expedicion'
import { openWrites, type ErpCall, type ErpSteps, type Subject } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callSalesOrderLinesAvailableForExpedition } from '@/js/services/expeditions/lookups'
import { pedidoOf } from '../ordenCarga'
import { lineaFor } from './draft'

/** The lines that were chosen by the pallets left. A copy takes as many as its model. */
const chosenLines = (lineas: LineaExpedicion[]) =>
  lineas.filter(({ LineaPedidoVenta, CantidadPales }) => LineaPedidoVenta && CantidadPales !== undefined)

const fetchPending = (lineas: LineaExpedicion[]) =>
  Promise.all(
    lineas.map(async linea => {
      const [now] = await callSalesOrderLinesAvailableForExpedition(`Id:${linea.LineaPedidoVenta!.Id}`)
      return { ...linea, CantidadTotalPales: now ? lineaFor(now).CantidadTotalPales : 0 }
    }),
  )

/** Of the pallets left, those that the lines ask for. */
const judgedBy = (lineas: LineaExpedicion[]) =>
  Object.fromEntries(
    lineas.map(({ LineaPedidoVenta, CantidadTotalPales, Desglose }) => [
      `${pedidoOf(LineaPedidoVenta)} ${t('common.pallets')}`,
      Math.min(CantidadTotalPales, Desglose.length),
    ]),
  )

/** Whether an earlier save may have taken the pallets for these very lines. */
const isSaveInDoubt = (subject: Subject) =>
  [...openWrites('ordenCarga', subject), ...openWrites('lineasCarga', subject)].some(
    ({ stage }) => stage !== 'waiting',
  )

/** Whether other loads have left what these lines, with their slots, ask for. */
export async function arePalesLeft(steps: ErpSteps<true>, subject: Subject, lineas: LineaExpedicion[]) {
  const shown = chosenLines(lineas)
  if (!shown.length || isSaveInDoubt(subject)) return true
  return !!(await steps.onNow({ read: () => steps.read(() => fetchPending(shown)), shown, judgedBy }))
}

/** Into the lines themselves: none asks for more than is left. */
export async function refreshPending(
  { read }: Pick<ErpCall, 'read'>,
  subject: Subject,
  lineas: LineaExpedicion[],
) {
  if (isSaveInDoubt(subject)) return
  const shown = chosenLines(lineas)
  const now = await read(() => fetchPending(shown))
  now?.forEach(({ CantidadTotalPales }, index) => {
    const linea = shown[index]!
    linea.CantidadPales = Math.min(linea.CantidadPales!, CantidadTotalPales)
    linea.CantidadTotalPales = CantidadTotalPales
  })
}
