/*
 * Keeps the lines of loading orders in three reactive groups, one for each order state, and loads
 * each group on its own. A load first empties its group, then asks the ERP for orders in that
 * state at the current centre and flattens them into lines. The group's Id is also the key of its
 * read, so a newer load or a call to outdate replaces the one under way for that group and leaves
 * the others alone.
 */
import {
  EstadoOrdenCarga,
  type FiltroExpediciones,
  type LineaExpedicion,
} from '@tillora/common/sales/expedicion'
import { markRaw, reactive } from 'vue'
import { connectionText, type ErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callGetExpeditions } from '@/js/services/expeditions/loadingOrders'
import { centro } from '../ordenCarga'

const groupOf = (Id: string, name: () => string, estado: number) =>
  reactive({
    Id,
    // A getter, so the title is looked up at each read and not fixed when the group is made.
    get NombreAgrupacion() {
      return name().toUpperCase()
    },
    estado,
    items: [] as LineaExpedicion[],
    /** True too while it waits to be tapped. */
    Preload: false,
    isOutOfDate: true,
    /** Why it could not be loaded. */
    failure: '',
  })

export type ExpeditionGroup = ReturnType<typeof groupOf>
export type ExpeditionGroups = ReturnType<typeof useExpeditionGroups>

/** The lines of the centre's loading orders, by the state of their order. */
export function useExpeditionGroups(erp: ErpCall) {
  const finished = groupOf(
    'cfin',
    () => t('commercialization.common.finishedLoads'),
    EstadoOrdenCarga.Finalizada,
  )
  const pending = groupOf(
    'cpen',
    () => t('commercialization.common.pendingLoads'),
    EstadoOrdenCarga.Pendiente,
  )
  const inProcess = groupOf(
    'cpro',
    () => t('commercialization.common.inProcessLoads'),
    EstadoOrdenCarga.EnProceso,
  )

  function outdate(group: ExpeditionGroup) {
    erp.forget(group.Id)
    Object.assign(group, { items: [], Preload: true, isOutOfDate: true, failure: '' })
  }

  /** Undefined when it has failed, or a newer load has taken its place. */
  async function load(
    group: ExpeditionGroup,
    request: FiltroExpediciones,
    preloader: string | false = false,
  ) {
    outdate(group)
    // outdate has just set this to true. It goes back before the request, so that a tap on the
    // group meanwhile does not start a second load.
    group.isOutOfDate = false
    const ordenes = await erp.read(
      () =>
        asListOrNone(callGetExpeditions({ ...request, EstadoOrdenCarga: [group.estado], Centro: centro() })),
      {
        latest: group.Id,
        preloader,
        backText: t('common.searchCancelled'),
        tellFailure: error => Object.assign(group, { Preload: false, failure: connectionText(error) }),
      },
    )
    // The group is left as it is, since either the failure has been written to it or a newer load
    // now owns it.
    if (!ordenes) return
    // Lines and list are kept out of Vue's deep reactivity, so changing a field of a line redraws
    // nothing; items has to be assigned anew.
    group.items = markRaw(ordenes.flatMap(({ Lineas }) => Lineas ?? []).map(markRaw))
    group.Preload = false
    return group.items
  }

  // The order of `all` is that of the accordion on the page, whose open index 0 means the finished
  // loads.
  return { all: [finished, pending, inProcess], finished, pending, inProcess, outdate, load }
}
