import { sameRecord } from '@tillora/common/entidad'
import type { LineaExpedicion } from '@tillora/common/sales/expedicion'
import { openWrites, type ErpCall, type ErpSteps, type Subject } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { fetchDisponiblesAgain } from '../expeditionSearchKinds'
import { pedidoOf } from '../ordenCarga'
import { lineaFor } from './draft'

/** The lines that were chosen by the pallets left. A copy takes as many as its model. */
const chosenLines = (lineas: LineaExpedicion[]) =>
  lineas.filter(({ LineaPedidoVenta, CantidadPales }) => LineaPedidoVenta && CantidadPales !== undefined)

/** Those that the ERP still lists, with the pallets that are left now. */
async function fetchPending(lineas: LineaExpedicion[]) {
  const disponibles = await fetchDisponiblesAgain(lineas.map(({ LineaPedidoVenta }) => LineaPedidoVenta!))
  return lineas.flatMap(linea => {
    const now = disponibles.find(other => sameRecord(other.LineaPedidoVenta, linea.LineaPedidoVenta))
    return now ? { ...linea, CantidadTotalPales: lineaFor(now).CantidadTotalPales } : []
  })
}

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

/** Into the lines themselves: none asks for more than is left. How many that is of one not listed, nobody knows. */
export async function refreshPending(
  { read }: Pick<ErpCall, 'read'>,
  subject: Subject,
  lineas: LineaExpedicion[],
) {
  if (isSaveInDoubt(subject)) return
  const shown = chosenLines(lineas)
  const now = await read(() => fetchPending(shown))
  for (const linea of shown) {
    const listed = now?.find(other => sameRecord(other.LineaPedidoVenta, linea.LineaPedidoVenta))
    if (!listed) continue
    linea.CantidadPales = Math.min(linea.CantidadPales!, listed.CantidadTotalPales)
    linea.CantidadTotalPales = listed.CantidadTotalPales
  }
}
