/*
 * `chooseDay` sets the day that `reload` reads, and the rows become entries, of which the search
 * narrows only what is shown. Ticks are kept by Id beside the entries, so they outlast a reload
 * and a search but not a change of day. `create` asks for confirmation, takes the ticked lines and
 * the production line afresh, reads the day again and writes only if the ticked lines are as they
 * were shown. Afterwards `takeOff` removes the ticks of the lines sent and reloads.
 */
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, reactive, ref, shallowRef } from 'vue'
import { GetSalesOrderItemTitle } from '@/components/common/salesOrderLines/useLineasPedidoVenta'
import { alertConnectionFailed, toastRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t, withColon } from '@/js/i18n'
import { callCrearOrdenYPartePorLineaPedido } from '@/js/services/traceability/gestionPedidos/planificacion'
import { callLineasPedidoVentaParaParteYOrdenProduccion } from '@/js/services/traceability/procedimientos/planificacion'
import { formatDate } from '@/js/utils/date'
import { joinNames } from '@/js/utils/joinNames'
import { entriesOf, matching, parteText, type Entry, type SearchTexts } from './lineaPedidoEntries'

/**
 * Names the reading of a day, so that a newer one replaces it and `chooseDay` can drop it.
 */
const QUERY = 'lineasPedido'

/** The sales-order lines of a departure day, and the production orders made for those that are ticked. */
export function useOrdenCreation() {
  const erp: ErpCall = useErpCall({ subject: 'ordenProduccion:all', reload })
  const linea = shallowRef<LineaProduccion | null>(null)
  const entries = shallowRef<Entry[]>([])
  const texts = ref<SearchTexts>({})
  const shown = computed(() => matching(entries.value, texts.value))
  const state = ref<'loading' | 'failed' | 'ready'>('ready')
  // Ids and not entries, because each reload builds new entry objects.
  const ticked = reactive(new Set<number>())
  // Empty while no day is chosen, and then `reload` does nothing.
  let dateQuery = ''

  // A line that has got its production part since it was ticked no longer counts, though its Id
  // may still be in the set.
  const isTicked = (entry: Entry) => !entry.ParteProduccion && ticked.has(entry.IdLineaPedidoVenta)
  const tick = ({ IdLineaPedidoVenta: id }: Entry, isOn: boolean) =>
    isOn ? ticked.add(id) : ticked.delete(id)
  // Only what the search leaves in view, so `toggleAll` does not touch the ticks of hidden lines.
  const tickable = computed(() => shown.value.filter(entry => !entry.ParteProduccion))
  const allSelec = computed(() => !!tickable.value.length && tickable.value.every(isTicked))

  // True only when fresh entries are in place; without a day, after a failure or when the reading
  // gives no rows it returns undefined. The `look` of `create` relies on this.
  async function reload() {
    const day = dateQuery
    if (!day) return
    state.value = 'loading'
    const rows = await erp.read(() => callLineasPedidoVentaParaParteYOrdenProduccion(day, day), {
      preloader: false,
      latest: QUERY,
      tellFailure(error) {
        alertConnectionFailed(error)
        entries.value = []
        state.value = 'failed'
      },
    })
    if (!rows) return
    entries.value = entriesOf(rows)
    state.value = 'ready'
    return true
  }

  function chooseDay(day: Date | null) {
    const query = day ? formatDate(day, 'YYYY/M/D') : ''
    // A calendar that is closed without a choice reports its day again, and the ticks are still good.
    if (query && query === dateQuery) return reload()
    // Another day has other lines: old ticks would count for nothing visible, and old entries
    // would stand under the new day while it loads.
    ticked.clear()
    dateQuery = query
    entries.value = []
    if (day) return reload()
    // With no new reading to replace it, one still under way could fill the list for a day that is
    // no longer chosen.
    erp.forget(QUERY)
    state.value = 'ready'
  }

  function toggle(entry: Entry) {
    if (entry.ParteProduccion)
      return BkNotification.Failure(t('production.info.thisLineAlreadyHasProductionOrder'))
    tick(entry, !isTicked(entry))
  }

  function toggleAll() {
    const isOn = !allSelec.value
    for (const entry of tickable.value) tick(entry, isOn)
  }

  function requireLinea() {
    if (!linea.value)
      BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.noLineSelectedToastText'),
      )
    return linea.value
  }

  // Removes the Ids that were sent, not all ticks, as others may have been ticked since.
  function takeOff({ ids }: { ids: number[] }) {
    for (const id of ids) ticked.delete(id)
    void reload()
  }

  /** The ticked lines, also those that a search hides: their ticks outlast it. */
  function requireTicked() {
    const chosen = entries.value.filter(isTicked)
    if (chosen.length) return chosen
    BkNotification.Failure(t('production.info.noSalesOrdersWithoutProductionPart'))
  }

  const titleOf = (entry: Entry) => GetSalesOrderItemTitle(entry.LineaPedidoVenta)
  /** There may be dozens in one message. */
  const numberOf = ({ LineaPedidoVenta: { Orden, PedidoVenta } }: Entry) =>
    `${PedidoVenta.Serie ?? ''}/${PedidoVenta.Numero}-${Orden}`

  /** Truthy when the orders were created. */
  async function create() {
    // Without ticks `requireLinea` is not reached, so the user gets one message at a time.
    const count = requireTicked()?.length
    const chosenLinea = count && requireLinea()
    if (!chosenLinea) return
    const title = t('production.info.confirmSalesOrderLines.title')
    // Each opening begins with the board's line and with today, which may be yesterday by now.
    const about = [
      `${withColon(t('common.departureDateShort'))} ${formatDate(dateQuery, 'DD/MM/YYYY')}`,
      `${withColon(t('common.productionLine'))} ${chosenLinea.Nombre}`,
    ].join('\n')
    const text = [
      t('production.info.confirmSalesOrderLines.text'),
      t('production.manageProductionLines.salesOrderLinesPopup.ticked', { count }),
    ].join(' ')
    if (!(await confirm({ title, text: `${about}\n${text}`, onSheet: true }))) return
    // Only now: an earlier creation may have been answered during the question.
    const [chosen, on] = [requireTicked(), requireLinea()]
    if (!chosen || !on) return
    // Held for the rest of the creation: choosing another day or ticking more lines while it runs
    // does not alter what is compared and sent. `reload` replaces the array in `entries` and
    // leaves this one as it is.
    const [ids, day, loaded] = [chosen.map(entry => entry.IdLineaPedidoVenta), dateQuery, entries.value]
    const preloader = t('production.info.creatingOrderAndProductionPart')
    const isDone = await erp.operation(
      async steps => {
        const isAsShown = await steps.onNow({
          what: title, // The many that have not changed would hide why nothing was sent.
          read: async () => {
            const rows = await steps.read(() => callLineasPedidoVentaParaParteYOrdenProduccion(day, day), {
              preloader,
            })
            return rows && entriesOf(rows)
          },
          shown: loaded,
          // Only the ticked lines are compared, each by the text of its production part. It is
          // empty as shown; if another tablet has made "A / 12" meanwhile, the texts differ and
          // nothing is sent. A line missing from the new list gets the text for gone, so it
          // differs too.
          judgedBy: list =>
            Object.fromEntries(
              chosen.map(entry => {
                const own = list.find(({ IdLineaPedidoVenta: id }) => id === entry.IdLineaPedidoVenta)
                const gone = t('production.manageProductionLines.salesOrderLinesPopup.gone')
                return [titleOf(entry), own ? parteText(own.ParteProduccion) : gone]
              }),
            ),
        })
        if (!isAsShown) return
        return steps.writeAction(() => callCrearOrdenYPartePorLineaPedido(on.Id, ids.join()), {
          preloader,
          onRefused: toastRefusal,
        })
      },
      {
        subject: ids.map(id => `ordenProduccion:${id}` as const),
        counts: {
          as: 'ordenProduccion',
          what: `${title} · ${withColon(on.Nombre)} ${chosen.map(numberOf).join(', ')}`,
          sent: { ids },
          onDone: takeOff,
          async look({ ids: sent }) {
            if (!(await reload())) return
            const own = entries.value.filter(entry => sent.includes(entry.IdLineaPedidoVenta))
            // Else another day has been chosen since.
            if (own.length === sent.length) return own.every(({ ParteProduccion }) => ParteProduccion)
          },
        },
      },
    )
    if (isDone)
      BkNotification.Toast(
        joinNames(t('production.manageProductionLines.salesOrderLinesPopup.created', ids.length), on.Nombre),
      )
    return isDone
  }

  return { linea, texts, shown, state, allSelec, isTicked, chooseDay, toggle, toggleAll, create, reload }
}
