import type { PlantillaTipoEnvasado } from '@tillora/common/traceability/envasado'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { EnvasadoDePunto } from '@tillora/common/traceability/multipunto'
import type { PedidoPlanificadoParaPaletizado as Pedido } from '@tillora/common/traceability/pedido'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { useParamRef } from '@tillora/params'
import { useErpCall, type ReadOptions } from '@/composables/useErpCall'
import { useLazyPopup } from '@/composables/useLazyPopup'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { ParsearNumeroDesdeCadena } from '@/js/common/BkNumerationSupport'
import { t } from '@/js/i18n'
import { callObtenerCapacidadEnvaseYProducto } from '@/js/services/traceability/paletizado/envasado'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { asignarEnvasado, asignarPedido, puestoDe, quitarEnvasado } from './libro/libro'
import type { Multipunto } from './useMultipunto'

export type Envasado = ReturnType<typeof useEnvasado>

interface Asignacion extends ReadOptions {
  /** An order that comes with the packaging. The point gets both or neither, or it would pack the old product for it. */
  pedido?: Pedido | null
}

async function ObtenerCapacidadEnvaseYProducto({ Articulo, Envase }: EnvasadoDePunto, idLineaPedido: number) {
  const respuesta = await callObtenerCapacidadEnvaseYProducto(Articulo.Id, Envase.Id, idLineaPedido)
  const kilos = respuesta?.Valor ? ParsearNumeroDesdeCadena(`${respuesta.Mensaje}`) : NaN
  return Number.isFinite(kilos) ? kilos : 1
}

/** What a point packs, for which order and where to: set in the editor or from templates. */
export function useEnvasado(pagina: Multipunto) {
  const { libro } = pagina
  const store = useTraceabilityStore()
  const erp = useErpCall()
  const restaurar = useParamRef('RestaurarTipoEnvasadoPaletizadoMultiple')
  const editor = useLazyPopup(() => import('./popups/FrmEditionSelectionPreparationCalibration.vue'))
  /** The editor's events are about this point, whatever has become of the selection. */
  let editado: PuntoPaletizado
  let pedidoNuevo: Pedido | null

  const textoCapacidad = () => `${t('ObtenerCapacidadPorEnvase')}...`
  const capacidadDe = (punto: PuntoPaletizado) => `capacidad ${punto.Id}`

  /** The packaging with its kilos per container. Undefined without a reply, or when a later one overtook it. */
  async function conCapacidad(
    punto: PuntoPaletizado,
    envasado: EnvasadoDePunto,
    { pedido, ...options }: Asignacion = {},
  ) {
    const idLineaPedido = (pedido ?? puestoDe(libro, punto).pedido)?.IdLineaPedidoVenta ?? 0
    const capacidad = await erp.read(() => ObtenerCapacidadEnvaseYProducto(envasado, idLineaPedido), {
      preloader: textoCapacidad(),
      latest: capacidadDe(punto),
      ...options,
    })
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
    options: Asignacion,
  ) {
    const asignado = await conCapacidad(punto, envasado, options)
    if (!asignado) return
    asignarEnvasado(libro, asignado)
    if (options.pedido) asignarPedido(libro, punto, options.pedido)
  }

  /** Where the ERP is set up so, a point's packaging ends with its order or its rework. True when it did. */
  function restaurarEnvasado(punto: PuntoPaletizado) {
    if (!restaurar.value || puestoDe(libro, punto).paleEnRetrabajo) return false
    erp.forget(capacidadDe(punto))
    quitarEnvasado(libro, punto)
    store.tipoEnvasadoElementoProduccionSeleccionado = null
    return true
  }

  function MostrarPopupEdicionProductoPaletizar(punto: PuntoPaletizado) {
    if (pagina.edicion || !pagina.seleccionar(punto)) return
    const { pedido, envasado, paleEnRetrabajo } = puestoDe(libro, punto)
    editado = punto
    pedidoNuevo = null
    store.pedidoPlanificadoSeleccionado = pedido
    store.tipoEnvasadoElementoProduccionSeleccionado =
      envasado as typeof store.tipoEnvasadoElementoProduccionSeleccionado
    store.paleEnRetrabajoPuntoPaletizadoSeleccionado = paleEnRetrabajo
    void editor.open()
  }

  /** What the point lacks is asked for at once. */
  function pedirEnvasado(punto: PuntoPaletizado, motivo: string) {
    BkNotification.Toast(motivo)
    MostrarPopupEdicionProductoPaletizar(punto)
  }

  const eventosDelEditor = {
    pedidoEstablecido() {
      pedidoNuevo = store.pedidoPlanificadoSeleccionado
      if (pedidoNuevo || !puestoDe(libro, editado).pedido) return
      asignarPedido(libro, editado, null)
      if (restaurarEnvasado(editado)) pagina.soltar(editado)
    },
    tipoEnvasadoActualizado() {
      const envasado = store.tipoEnvasadoElementoProduccionSeleccionado
      if (envasado) void AsignarTipoEnvasadoPuntoPaletizado(editado, envasado, { pedido: pedidoNuevo })
    },
    /** The point is part of the stored line, so its location is stored with that. */
    ubicacionPalesProducidosModificada: (ubicacion: Ubicacion) =>
      (editado.UbicacionPalesProducidos = ubicacion),
  }

  function PlantillasTipoEnvasadoActualizadas(plantillas: PlantillaTipoEnvasado[]) {
    const asignar = ({ PuntoPaletizado, TipoEnvasado }: PlantillaTipoEnvasado) =>
      AsignarTipoEnvasadoPuntoPaletizado(PuntoPaletizado, TipoEnvasado, { preloader: false })
    if (plantillas.length)
      void erp.read(() => Promise.all(plantillas.map(asignar)), { preloader: textoCapacidad() })
  }

  return {
    editor,
    editado: () => editado,
    eventosDelEditor,
    conCapacidad,
    restaurarEnvasado,
    pedirEnvasado,
    MostrarPopupEdicionProductoPaletizar,
    PlantillasTipoEnvasadoActualizadas,
  }
}
