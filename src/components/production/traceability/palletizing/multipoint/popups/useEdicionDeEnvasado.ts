import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { shallowReactive } from 'vue'
import { usePackaging } from '@/components/production/traceability/packaging/usePackaging'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

const NUEVO = { Id: 0, EnvasesPorPale: 0 }

/** The family of the batch that multipoint palletizing has selected. Other screens leave another shape there. */
export function familiaDeLaPartida() {
  const { partidaSeleccionada: partida } = useTraceabilityStore()
  return (partida && 'Partida' in partida && partida.Partida.Articulo?.Familia) || null
}

/** The editor's draft. It is taken from the store, and goes back there only when it is complete. */
export function useEdicionDeEnvasado() {
  const store = useTraceabilityStore()
  const packaging = usePackaging({
    Pale: () => t('production.multipoint.needsPalletType'),
    Articulo: () => t('production.multipoint.needsProduct'),
    Envase: () => t('production.multipoint.needsContainer'),
  })
  const edicion = shallowReactive({
    punto: null as PuntoPaletizado | null,
    pedido: null as PedidoPlanificadoParaPaletizado | null,
    cambioDePedido: false,
    enRetrabajo: false,
    /** Null also while the field shows the point's own. */
    ubicacion: null as Ubicacion | null,
  })
  let original: typeof store.tipoEnvasadoElementoProduccionSeleccionado = null

  function InicializarFrm() {
    edicion.punto = store.puntoDePaletizadoSeleccionado
    edicion.pedido = store.pedidoPlanificadoSeleccionado
    edicion.enRetrabajo = !!store.paleEnRetrabajoPuntoPaletizadoSeleccionado
    edicion.cambioDePedido = false
    edicion.ubicacion = null
    original = store.tipoEnvasadoElementoProduccionSeleccionado
    packaging.mostrar(original)
    if (!original) packaging.elegir('Familia', familiaDeLaPartida())
  }

  function PedidoEstablecidoParaPuntoDePaletizado() {
    const pedido = (edicion.pedido = store.pedidoPlanificadoSeleccionado)
    const familia = pedido ? pedido.Producto?.Familia : packaging.familia()
    edicion.cambioDePedido = true
    packaging.mostrar(pedido && { ...pedido, Articulo: pedido.Producto })
    packaging.elegir('Familia', familia ?? null)
  }

  function DesasociarPedidoConPunto() {
    store.pedidoPlanificadoSeleccionado = edicion.pedido = null
    edicion.cambioDePedido = true
  }

  /** False when a part is missing, which the user is told. */
  function guardar() {
    const envasado = packaging.validar()
    if (!envasado) return false
    const { Pale, Articulo, Envase, Marca } = envasado
    store.tipoEnvasadoElementoProduccionSeleccionado = {
      ...(original ?? NUEVO),
      Pale,
      Articulo,
      Envase,
      Marca,
    }
    store.pedidoPlanificadoSeleccionado = edicion.pedido // Cancelling the list of orders empties it.
    return true
  }

  return {
    packaging,
    edicion,
    InicializarFrm,
    PedidoEstablecidoParaPuntoDePaletizado,
    DesasociarPedidoConPunto,
    guardar,
  }
}
