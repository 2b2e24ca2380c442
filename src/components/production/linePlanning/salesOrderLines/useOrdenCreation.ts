import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { reactive, ref, shallowRef } from 'vue'
import { GetSalesOrderItemTitle } from '@/components/common/salesOrderLines/useLineasPedidoVenta'
import { alertConnectionFailed, toastRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { callCrearOrdenYPartePorLineaPedido } from '@/js/services/traceability/gestionPedidos/planificacion'
import { callLineasPedidoVentaParaParteYOrdenProduccion } from '@/js/services/traceability/procedimientos/planificacion'
import { formatDate } from '@/js/utils/date'
import { entriesOf, narrowed, parteText, type Entry, type EntryField } from './lineaPedidoEntries'

const QUERY = 'lineasPedido'

/** The sales-order lines of a departure day, and the production orders made for those that are ticked. */
export function useOrdenCreation(ask: (title: string, text: string) => Promise<boolean> | undefined) {
  const erp: ErpCall = useErpCall({ subject: 'ordenProduccion:all', reload })
  const linea = shallowRef<LineaProduccion | null>(null)
  const shown = shallowRef<Entry[]>([])
  const state = ref<'loading' | 'failed' | 'ready'>('ready')
  const ticked = reactive(new Set<number>())
  const allSelec = ref(false)
  let entries: Entry[] = []
  let dateQuery = ''

  const isTicked = (entry: Entry) => !entry.ParteProduccion && ticked.has(entry.IdLineaPedidoVenta)
  const tick = ({ IdLineaPedidoVenta: id }: Entry, isOn: boolean) =>
    isOn ? ticked.add(id) : ticked.delete(id)

  async function reload() {
    const day = dateQuery
    if (!day) return
    shown.value = entries = []
    state.value = 'loading'
    const rows = await erp.read(() => callLineasPedidoVentaParaParteYOrdenProduccion(day, day), {
      preloader: false,
      latest: QUERY,
      tellFailure() {
        alertConnectionFailed()
        state.value = 'failed'
      },
    })
    if (!rows) return
    shown.value = entries = entriesOf(rows)
    state.value = 'ready'
    return true
  }

  function chooseDay(day: Date | null) {
    if (day) {
      dateQuery = formatDate(day, 'YYYY/M/D')
      ticked.clear()
      return reload()
    }
    erp.forget(QUERY)
    shown.value = []
    state.value = 'ready'
  }

  /** The bars add up, and only emptying one brings entries back. */
  function search(field: EntryField, text: string) {
    shown.value = text ? narrowed(shown.value, field, text) : entries
  }

  function toggle(entry: Entry) {
    if (entry.ParteProduccion)
      return BkNotification.Failure(t('production.info.thisLineAlreadyHasProductionOrder'))
    tick(entry, !isTicked(entry))
    allSelec.value = shown.value.every(isTicked)
  }

  function toggleAll() {
    allSelec.value = !allSelec.value
    for (const entry of shown.value) tick(entry, allSelec.value)
  }

  function requireLinea() {
    if (!linea.value)
      BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.noLineSelectedToastText'),
      )
    return linea.value
  }

  function takeOff({ ids }: { ids: number[] }) {
    for (const id of ids) ticked.delete(id)
    return reload()
  }

  /** Those that a search hides too: their ticks outlast it. */
  function requireTicked() {
    const chosen = entries.filter(isTicked)
    if (chosen.length) return chosen
    BkNotification.Failure(t('production.info.noSalesOrdersWithoutProductionPart'))
  }

  const titleOf = (entry: Entry) => GetSalesOrderItemTitle(entry.LineaPedidoVenta)

  /** Truthy when the orders were created. */
  async function create() {
    const count = requireTicked()?.length
    if (!count || !requireLinea()) return
    const text = [
      t('production.info.confirmSalesOrderLines.text'),
      t('production.manageProductionLines.salesOrderLinesPopup.ticked', { count }),
    ].join(' ')
    if (!(await ask(t('production.info.confirmSalesOrderLines.title'), text))) return
    // Only now: an earlier creation may have been answered during the question.
    const [chosen, on] = [requireTicked(), requireLinea()]
    if (!chosen || !on) return
    const [ids, day, loaded] = [chosen.map(entry => entry.IdLineaPedidoVenta), dateQuery, entries]
    const preloader = t('production.info.creatingOrderAndProductionPart')
    return erp.operation(
      async steps => {
        const isAsShown = await steps.onNow({
          read: async () => {
            const rows = await steps.read(() => callLineasPedidoVentaParaParteYOrdenProduccion(day, day), {
              preloader,
            })
            return rows && entriesOf(rows)
          },
          shown: loaded,
          judgedBy: list =>
            Object.fromEntries(
              list.flatMap(entry =>
                ids.includes(entry.IdLineaPedidoVenta)
                  ? [[titleOf(entry), parteText(entry.ParteProduccion)]]
                  : [],
              ),
            ),
        })
        if (!isAsShown) return
        return steps.writeAction(() => callCrearOrdenYPartePorLineaPedido(on.Id, ids.join()), {
          preloader,
          onRefused: toastRefusal,
          counts: 'inOperation',
        })
      },
      {
        subject: ids.map(id => `ordenProduccion:${id}` as const),
        counts: {
          as: 'ordenProduccion',
          what: `${withColon(on.Nombre)} ${chosen.map(titleOf).join(', ')}`,
          sent: { ids },
          onDone: takeOff,
          shownByReload: true,
        },
      },
    )
  }

  return { linea, shown, state, allSelec, isTicked, chooseDay, search, toggle, toggleAll, create, reload }
}
