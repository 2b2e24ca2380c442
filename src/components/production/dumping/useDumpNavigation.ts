import { findRecord, sameRecord, type ConId } from '@tillora/common/entidad'
import type { Existencia, UnidadContenedora, UnidadSeleccionada } from '@tillora/common/traceability/pale'
import {
  idPartidaDe,
  type ColaVolcado,
  type PuntoVolcadoElementoProduccion,
  type ResumenFamiliaVolcada,
} from '@tillora/common/traceability/volcado'
import { useSettingRef } from '@tillora/settings'
import { computed, onMounted, onScopeDispose } from 'vue'
import type { FoundElement } from '@/components/common/productionElement/useProductionElement'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { usePage } from '@/js/common/pageStack'
import { useTraceabilityStore } from '@/js/stores/traceability'

const DUMPING_ROOT = '/production/traceability/dumpAndRecoverMerchandise'

interface Selection {
  unidad?: UnidadSeleccionada | null
  partida?: ConId | null
  volcado?: ColaVolcado | null
}

/** What the recoverable dumps were asked for. The ERP need not list one of them for anything else. */
export interface ListedFor {
  idPartida: number
  numeroSerie?: string
}

let isOpeningToDump = false

/** Without the confirmation a view dumps as it opens: once for each opening, and never when it is merely built. */
export function ComprobarVolcadoSinConfirmacion(dump: () => unknown) {
  const dumpsAtOnce = isOpeningToDump && !useSettingRef('Volcado.ConfirmacionAntesDeVolcar').value
  isOpeningToDump = false
  if (dumpsAtOnce) onMounted(dump)
}

/** The store's selection for this view. It is emptied with the view, unless the next one stands there by then. */
export function takeSelection<Field extends 'unidadLogisticaSeleccionada' | 'partidaSeleccionada'>(
  field: Field,
) {
  const store = useTraceabilityStore()
  const own = store[field]
  onScopeDispose(() => sameRecord(store[field], own) && store.$patch({ [field]: null }))
  return own
}

/** The pages hand their subject on through the store. */
export function useDumpNavigation() {
  const { stack, leave } = usePage()
  const store = useTraceabilityStore()
  /** Whichever of the area's pages it is. */
  const isInDumping = computed(() => !!stack.front.value?.path.startsWith(DUMPING_ROOT))

  const open = (page: string, props?: Record<string, unknown>) => stack.open(`${DUMPING_ROOT}/${page}`, props)

  /** All three, so that nothing of an earlier choice is left for the next page to act on. */
  function select({ unidad = null, partida = null, volcado = null }: Selection) {
    store.unidadLogisticaSeleccionada = unidad
    store.partidaSeleccionada = partida
    store.volcadoSeleccionado = volcado
  }

  const selectElemento = ({ Tipo, ElementoProduccion }: FoundElement) =>
    select(Tipo === 'p' ? { partida: ElementoProduccion } : { unidad: ElementoProduccion })

  function openToDump(page: string, props?: Record<string, unknown>) {
    isOpeningToDump = true
    return open(page, props).finally(() => (isOpeningToDump = false))
  }

  return {
    isInDumping,
    openReading: (salidasProduccion: PuntoVolcadoElementoProduccion[]) =>
      open('dump/FrmReadingDumpMerchandiseLogisticUnit', { salidasProduccion }),
    openRecoveryHome: () => open('retrieve/FrmRetrieveOverturnedMerchandise'),

    openDump(elemento: FoundElement) {
      selectElemento(elemento)
      const page =
        elemento.Tipo === 'p' ? 'dump/FrmDumpMerchandiseSplitView' : 'dump/FrmDumpMerchandiseULView'
      return elemento.isCancelled ? open(page) : openToDump(page)
    },
    openUnidadDump(unidad: UnidadContenedora) {
      store.unidadLogisticaSeleccionada = unidad
      return openToDump('dump/FrmDumpMerchandiseULView')
    },
    openExistenciaDump(existencia: Existencia, unidad: UnidadSeleccionada) {
      store.unidadLogisticaSeleccionada = unidad
      return openToDump('dump/FrmDetailDumpMerchandise', {
        existenciaSeleccionada: existencia,
        partidaSeleccionada: existencia.Partida,
      })
    },

    openRecovery(elemento: FoundElement) {
      selectElemento(elemento)
      return open(
        elemento.Tipo === 'p'
          ? 'retrieve/FrmRetrieveOverturnedMerchandiseSplitView'
          : 'retrieve/FrmRetrieveOverturnedMerchandiseULView',
      )
    },
    openVolcadoRecovery(volcado: ColaVolcado, unidad = unidadOf(volcado)) {
      const Id = idPartidaDe(volcado)
      if (!Id) return
      select({ volcado, unidad, partida: { Id } })
      return open('retrieve/FrmRetrieveOverturnedMerchandiseSplitView')
    },

    /** After a part or its discards. The button that moves all the rest comes to lie under the finger. */
    async backFromPart() {
      await leave()
      shieldUntilSeen()
    },

    openFamilia(familia: ResumenFamiliaVolcada) {
      store.familiaArticuloSeleccionada = familia
      return open('FrmSummaryOfDumpsByFamily')
    },
    openDiscards(volcado: ColaVolcado, listedFor: ListedFor) {
      // The entry of a list may know the product where the recoverable element does not.
      const listed = findRecord([store.volcadoSeleccionado], volcado)
      store.volcadoSeleccionado = { ...volcado, Producto: listed?.Producto ?? volcado.Producto }
      return open('FrmGenerateDumpDiscardsPallet', { listedFor })
    },
  }
}

export const unidadOf = ({ IdUnidadLogistica: Id, NumeroSerie }: ColaVolcado): UnidadSeleccionada | null =>
  Id ? { Id, NumeroSerie: NumeroSerie ?? '' } : null
