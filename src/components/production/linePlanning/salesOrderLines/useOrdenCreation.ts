import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { reactive, ref, shallowRef } from 'vue'
import { alertConnectionFailed, toastRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callCrearOrdenYPartePorLineaPedido } from '@/js/services/traceability/gestionPedidos/planificacion'
import { callLineasPedidoVentaParaParteYOrdenProduccion } from '@/js/services/traceability/procedimientos/planificacion'
import { formatDate } from '@/js/utils/date'
import { entriesOf, narrowed, type Entry, type EntryField } from './lineaPedidoEntries'

const QUERY = 'lineasPedido'

/** The sales-order lines of a departure day, and the production orders made for those that are ticked. */
export function useOrdenCreation(ask: (title: string, text: string) => Promise<boolean> | undefined) {
  const erp: ErpCall = useErpCall({ subject: 'ordenProduccion:new', reload })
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

  /** True when the orders were created. */
  const create = () =>
    erp.operation(async steps => {
      const ids = shown.value
        .filter(isTicked)
        .map(entry => entry.IdLineaPedidoVenta)
        .join()
      if (!ids) return BkNotification.Failure(t('production.info.noSalesOrdersWithoutProductionPart'))
      if (!requireLinea()) return
      const title = t('production.info.confirmSalesOrderLines.title')
      const on = (await ask(title, t('production.info.confirmSalesOrderLines.text'))) && requireLinea()
      if (!on) return
      const accepted = await steps.writeAction(() => callCrearOrdenYPartePorLineaPedido(on.Id, ids), {
        preloader: t('production.info.creatingOrderAndProductionPart'),
        onRefused: toastRefusal,
      })
      if (!accepted) return
      ticked.clear()
      await reload()
      return true
    })

  return { linea, shown, state, allSelec, isTicked, chooseDay, search, toggle, toggleAll, create, reload }
}
