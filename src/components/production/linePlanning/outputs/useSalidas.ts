/*
 * Holds what the outputs page shows of one production line: its points, plannings and outputs, and
 * the lots of one point. Choosing a line runs `showLinea`, which empties the outputs and calls
 * `refresh`; that loads outputs and plannings side by side, and the loaded outputs then get their
 * counts, which polling renews. During a reload the old outputs stay listed while `selected` is
 * empty, so no operation starts from rows about to be replaced. The readings of outputs and counts
 * are tied to the line they were made for.
 */
import { findRecord, sameRecord, type ConId } from '@tillora/common/entidad'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { SalidaDeLinea } from '@tillora/common/traceability/salida'
import { computed, ref, shallowRef } from 'vue'
import { useRememberedLinea } from '@/components/common/productionLine/useRememberedLinea'
import { alertConnectionFailed, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { useLoadedList } from '@/composables/useLoadedList'
import { usePolling } from '@/composables/usePolling'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callPlanificacionesEnPuntosPaletizadoXLinea } from '@/js/services/traceability/gestionPedidos/pedidosDeLinea'
import {
  callGetPlanningQuantitiesProducedXPalletizingPoints,
  callProductionOutletsXLine,
} from '@/js/services/traceability/paletizado/salidas'
import { callDumpLotsXPalletizingPoints } from '@/js/services/traceability/volcado/cola'
import { useTraceabilityStore } from '@/js/stores/traceability'

const COUNTS_MS = 30_000

export type Salidas = ReturnType<typeof useSalidas>

/** A line's points and outputs. */
export function useSalidas(isEditing: () => boolean) {
  const store = useTraceabilityStore()
  /** Null while they load, and undefined when that has failed. */
  const salidas = ref<SalidaDeLinea[] | null | undefined>([])
  /** The outputs load again. They stay meanwhile, or each change would take the list back to its top. */
  const areSalidasOld = ref(false)
  // The point that `assign` moves outputs to. Each refresh sets it to null, so it has to be opened
  // again for the next assignment.
  const openPunto = shallowRef<PuntoPaletizado | null>(null)
  /** The one opened last: a refresh closes it, but leaves its lots. */
  const puntoOfLotes = shallowRef<PuntoPaletizado | null>(null)
  const { lineas, linea, chooseLinea } = useRememberedLinea({
    onChosen: showLinea,
    // A page in front may have chosen another point.
    onReturn: () => (store.puntoDePaletizadoSeleccionado = openPunto.value),
    // With its points in the ERP's order, not in that of the device's setting.
    prepare: chosen => findRecord(store.getLineasProduccion, chosen) ?? chosen,
  })
  const erp: ErpCall = useErpCall({
    // A function, since the line changes while the page is open; there is no subject until one is
    // chosen.
    subject: () => linea.value && [`linea:${linea.value.Id}`, 'planificacion:all'],
    reload: refresh,
  })
  const puntos = computed(() => linea.value?.PuntosDePaletizado ?? [])
  // A point chosen on an earlier page must not count as chosen here.
  store.puntoDePaletizadoSeleccionado = null

  const forLinea = (latest: string, { Id }: LineaProduccion) =>
    ({ latest, preloader: false, stillWanted: () => Id === linea.value?.Id }) as const

  const { rows: planificaciones, reload: loadPlanificaciones } = useLoadedList(({ read }, options) => {
    const of = linea.value
    return of && read(() => asListOrNone(callPlanificacionesEnPuntosPaletizadoXLinea(of.Id)), options)
  })

  const { rows: lotes, reload: loadLotes } = useLoadedList(
    async ({ read }, options) => {
      const idPunto = puntoOfLotes.value?.Id
      if (!idPunto) return null
      const call = () =>
        asListOrNone(callDumpLotsXPalletizingPoints(idPunto, new Date().toISOString(), false))
      const loaded = await read(call, options)
      // Latest start first. One without a start counts as empty text and goes last.
      return loaded?.sort((a, b) => (b.FechaInicio ?? '').localeCompare(a.FechaInicio ?? ''))
    },
    () => puntoOfLotes.value?.Id,
  )

  async function loadSalidas(of: LineaProduccion) {
    const loaded = await erp.read(() => asListOrNone(callProductionOutletsXLine(of.Id)), {
      ...forLinea('salidas', of),
      // Undefined tells a failure apart from null, which stands for loading.
      tellFailure(error) {
        salidas.value = undefined
        alertConnectionFailed(error)
      },
    })
    // `areSalidasOld` stays true here, so nothing can be selected until a later load succeeds.
    if (!loaded) return
    salidas.value = loaded
    areSalidasOld.value = false
    // Not awaited: the outputs show at once and their counts follow.
    void countEnvases()
  }

  async function countEnvases({ background = false } = {}) {
    if (!linea.value) return
    // Points 4 and 7 are sent as "4,7".
    const ids = puntos.value.map(({ Id }) => Id).join()
    const call = () => asListOrNone(callGetPlanningQuantitiesProducedXPalletizingPoints(ids))
    const counts = await erp.read(call, {
      ...forLinea('envases', linea.value),
      background,
    })
    // Without a reply the counts shown so far stay.
    if (!counts) return
    // Takes the list as it is when the reply arrives, since a refresh may have replaced the rows
    // meanwhile. Outputs at the same point get the same counts.
    for (const { SalidaProduccion: salida } of salidas.value ?? [])
      salida.EnvasesConfeccionados = counts.filter(count =>
        sameRecord(count.PuntoPaletizado, salida.PuntoPaletizadoRelacionado),
      )
  }
  usePolling(
    () => countEnvases({ background: true }),
    () => (puntos.value.length ? COUNTS_MS : 0),
    isEditing,
  )

  async function refresh(): Promise<void> {
    const of = linea.value
    openPunto.value = null
    planificaciones.value = 'loading'
    // A list already shown stays, even an empty one. After a failure undefined becomes null, so
    // the page shows loading again, and without a line there is nothing to load.
    salidas.value = of ? salidas.value || null : []
    areSalidasOld.value = !!of
    if (of) await Promise.all([loadSalidas(of), loadPlanificaciones()])
  }

  /** After an edit of its packaging. All else stays as it is. */
  async function renewSalida(edited?: ConId) {
    const of = linea.value
    if (!of) return
    const isEdited = ({ SalidaProduccion }: SalidaDeLinea) => sameRecord(SalidaProduccion, edited)
    const loaded = await erp.read(() => callProductionOutletsXLine(of.Id), forLinea('salida', of))
    const [shown, now] = [salidas.value?.find(isEdited), loaded?.find(isEdited)]
    // Merged into the shown object, which keeps its place and whatever the reply does not carry.
    // `SalidaProduccion` is merged on its own, as a plain assign would replace it whole and drop
    // the counts that `countEnvases` put there.
    if (shown && now)
      Object.assign(shown, now, { SalidaProduccion: { ...shown.SalidaProduccion, ...now.SalidaProduccion } })
  }

  // Relies on `linea` holding the chosen line already, as `refresh` and `puntos` read it from
  // there.
  function showLinea(chosen: LineaProduccion | null) {
    // Before `refresh`, which would otherwise keep the former line's outputs on show.
    salidas.value = null
    puntoOfLotes.value = null
    void refresh()
    if (chosen && !puntos.value.length)
      BkNotification.Failure(t('production.manageProductionOutputs.noPoints'))
  }

  function togglePunto(punto: PuntoPaletizado) {
    openPunto.value = sameRecord(punto, openPunto.value) ? null : punto
    // Closing a point leaves the store's choice as it is.
    if (openPunto.value) store.puntoDePaletizadoSeleccionado = openPunto.value
    // The lots load when the Id of `puntoOfLotes` changes. After a refresh P1 is closed but still
    // the point of the lots, so opening it again changes no Id and needs a load of its own.
    // Closing P1 by hand sets both to null.
    if (sameRecord(openPunto.value, puntoOfLotes.value))
      void loadLotes() // After a refresh.
    else puntoOfLotes.value = openPunto.value
  }

  const selected = computed(
    () => (!areSalidasOld.value && salidas.value?.filter(({ Seleccionada }) => Seleccionada)) || [],
  )
  // False for an empty list, so that "all" is not shown as ticked over nothing.
  const isAllSelected = computed(
    () => !!selected.value.length && selected.value.length === salidas.value?.length,
  )

  // With two of three ticked, this ticks the third; it clears them only when all are ticked.
  function toggleAll() {
    const Seleccionada = !isAllSelected.value
    for (const salida of salidas.value ?? []) salida.Seleccionada = Seleccionada
  }

  return {
    erp,
    lineas,
    linea,
    puntos,
    openPunto,
    planificaciones,
    salidas,
    areSalidasOld,
    lotes,
    puntoOfLotes,
    selected,
    isAllSelected,
    chooseLinea,
    togglePunto,
    loadPlanificaciones,
    loadLotes,
    renewSalida,
    toggleAll,
    refresh,
  }
}
