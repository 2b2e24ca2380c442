import type { PlantillaTipoEnvasado } from '@tillora/common/traceability/envasado'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { EnvasadoDePunto } from '@tillora/common/traceability/multipunto'
import type { PedidoPlanificadoParaPaletizado as Pedido } from '@tillora/common/traceability/pedido'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { useParamRef } from '@tillora/params'
import { alertNotLoaded, unansweredWrites, useErpCall, type ReadOptions } from '@/composables/useErpCall'
import { useLazyPopup } from '@/composables/useLazyPopup'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { ParsearNumeroDesdeCadena } from '@/js/common/BkNumerationSupport'
import { t } from '@/js/i18n'
import { callObtenerCapacidadEnvaseYProducto } from '@/js/services/traceability/paletizado/envasado'
import { callObtenerPedidosPlanificadosPuntoDePaletizado } from '@/js/services/traceability/paletizado/pedidos'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { puntoSubject } from '../puntoSubject'
import {
  assignEnvasado,
  assignPedido,
  assignUbicacion,
  recountPedido,
  stationOf,
  removeEnvasado,
} from './ledger/ledger'
import type { Multipoint } from './useMultipoint'

export type PuntoEnvasado = ReturnType<typeof usePuntoEnvasado>

interface Assignment extends ReadOptions {
  /** An order that comes with the packaging. The point gets both or neither, or it would pack the old product for it. */
  pedido?: Pedido | null
}

async function ObtenerCapacidadEnvaseYProducto({ Articulo, Envase }: EnvasadoDePunto, idLineaPedido: number) {
  const reply = await callObtenerCapacidadEnvaseYProducto(Articulo.Id, Envase.Id, idLineaPedido)
  const kilos = reply?.Valor ? ParsearNumeroDesdeCadena(`${reply.Mensaje}`) : NaN
  return Number.isFinite(kilos) ? kilos : 1
}

/** What a point packs, for which order and where to: set in the editor or from templates. */
export function usePuntoEnvasado(page: Multipoint) {
  const { ledger } = page
  const store = useTraceabilityStore()
  const erp = useErpCall()
  const restores = useParamRef('RestaurarTipoEnvasadoPaletizadoMultiple')
  const editor = useLazyPopup(() => import('./popups/FrmEditionSelectionPreparationCalibration.vue'))
  /** The editor's events are about this point, whatever has become of the selection. */
  let edited: PuntoPaletizado
  let newPedido: Pedido | null

  const capacidadText = () => `${t('ObtenerCapacidadPorEnvase')}...`
  const capacidadKey = (punto: PuntoPaletizado) => `capacidad ${punto.Id}`

  /** The packaging with its kilos per container. Undefined without a reply, or when a later one overtook it. */
  async function withCapacidad(
    punto: PuntoPaletizado,
    envasado: EnvasadoDePunto,
    { pedido, ...options }: Assignment = {},
  ) {
    const idLineaPedido = (pedido ?? stationOf(ledger, punto).pedido)?.IdLineaPedidoVenta ?? 0
    const reading = erp.read(() => ObtenerCapacidadEnvaseYProducto(envasado, idLineaPedido), {
      preloader: capacidadText(),
      latest: capacidadKey(punto),
      ...options,
    })
    const capacidad = await page.whileAssigning(punto, reading)
    if (capacidad === undefined) return
    return {
      PuntoPaletizado: punto,
      TipoEnvasadoElementoProduccion: { ...envasado },
      CapacidadProductoPorEnvase: capacidad,
    }
  }

  async function AsignarTipoEnvasadoPuntoPaletizado(
    punto: PuntoPaletizado,
    envasado: EnvasadoDePunto,
    options: Assignment,
  ) {
    const assignment = await withCapacidad(punto, envasado, options)
    if (!assignment) return
    assignEnvasado(ledger, assignment)
    if (options.pedido) assignPedido(ledger, punto, options.pedido)
  }

  /** Where the ERP is set up so, a point's packaging ends with its order or its rework. True when it did. */
  function restoreEnvasado(punto: PuntoPaletizado) {
    if (!restores.value || stationOf(ledger, punto).paleEnRetrabajo) return false
    erp.forget(capacidadKey(punto))
    removeEnvasado(ledger, punto)
    store.tipoEnvasadoElementoProduccionSeleccionado = null
    return true
  }

  /** After a pallet was made or deleted. The planner may have raised the order since. */
  async function recount(punto: PuntoPaletizado, before = stationOf(ledger, punto).pedido) {
    const { pedido } = stationOf(ledger, punto)
    if (!before) return
    const planned = await erp.readAction(() => callObtenerPedidosPlanificadosPuntoDePaletizado(punto.Id), {
      background: true,
    })
    const now = planned?.find(({ IdLineaPedidoVenta }) => IdLineaPedidoVenta === before.IdLineaPedidoVenta)
    // The ERP may already count the next pallet, whose reply has yet to come: that one counts anew.
    if (unansweredWrites('pale', puntoSubject(punto)).length) return
    // The operator may have given the point another one meanwhile, or made the next pallet.
    if (now && stationOf(ledger, punto).pedido === pedido)
      recountPedido(ledger, punto, before, now.CantidadPalet)
  }

  function openEditor() {
    store.puntoDePaletizadoSeleccionado = stationOf(ledger, edited).punto // With the location that it has by now.
    void editor.open()
  }

  function MostrarPopupEdicionProductoPaletizar(punto: PuntoPaletizado) {
    if (page.draft || !page.select(punto)) return
    const { pedido, envasado, paleEnRetrabajo } = stationOf(ledger, punto)
    edited = punto
    newPedido = null
    store.pedidoPlanificadoSeleccionado = pedido
    store.tipoEnvasadoElementoProduccionSeleccionado =
      envasado as typeof store.tipoEnvasadoElementoProduccionSeleccionado
    store.paleEnRetrabajoPuntoPaletizadoSeleccionado = paleEnRetrabajo
    openEditor()
  }

  /** What the point lacks is asked for at once. */
  function askForEnvasado(punto: PuntoPaletizado, reason: string) {
    BkNotification.Failure(reason)
    MostrarPopupEdicionProductoPaletizar(punto)
  }

  const editorEvents = {
    pedidoEstablecido() {
      newPedido = store.pedidoPlanificadoSeleccionado
      if (newPedido || !stationOf(ledger, edited).pedido) return
      assignPedido(ledger, edited, null)
      if (restoreEnvasado(edited)) page.release(edited)
    },
    tipoEnvasadoActualizado() {
      const envasado = store.tipoEnvasadoElementoProduccionSeleccionado
      if (!envasado) return
      void AsignarTipoEnvasadoPuntoPaletizado(edited, envasado, {
        pedido: newPedido,
        tellFailure(error) {
          alertNotLoaded(error)
          // What was entered is shown again, unless the operator has gone on to something else.
          const isStillEntered = store.tipoEnvasadoElementoProduccionSeleccionado === envasado
          if (isStillEntered && !page.isEntering && page.selected?.punto.Id === edited.Id) openEditor()
        },
      })
    },
    ubicacionPalesProducidosModificada: (ubicacion: Ubicacion) => assignUbicacion(ledger, edited, ubicacion),
  }

  function PlantillasTipoEnvasadoActualizadas(plantillas: PlantillaTipoEnvasado[]) {
    const assign = ({ PuntoPaletizado, TipoEnvasado }: PlantillaTipoEnvasado) =>
      AsignarTipoEnvasadoPuntoPaletizado(PuntoPaletizado, TipoEnvasado, { preloader: false })
    if (plantillas.length)
      void erp.read(() => Promise.all(plantillas.map(assign)), { preloader: capacidadText() })
  }

  return {
    editor,
    edited: () => edited,
    editorEvents,
    withCapacidad,
    restoreEnvasado,
    recount,
    askForEnvasado,
    MostrarPopupEdicionProductoPaletizar,
    PlantillasTipoEnvasadoActualizadas,
  }
}
