import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { shallowReactive } from 'vue'
import { useEnvasadoForm } from '@/components/common/packaging/useEnvasadoForm'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

const NEW = { Id: 0, EnvasesPorPale: 0 }

/** The family of the batch that multipoint palletizing has selected. Other screens leave another shape there. */
export function selectedPartidaFamilia() {
  const { partidaSeleccionada: partida } = useTraceabilityStore()
  return (partida && 'Partida' in partida && partida.Partida?.Articulo?.Familia) || null
}

/** The editor's draft. It is taken from the store, and goes back there only when it is complete. */
export function useEnvasadoDraft() {
  const store = useTraceabilityStore()
  const form = useEnvasadoForm({
    Pale: () => t('production.multipoint.needsPalletType'),
    Articulo: () => t('production.multipoint.needsProduct'),
    Envase: () => t('production.multipoint.needsContainer'),
  })
  const draft = shallowReactive({
    punto: null as PuntoPaletizado | null,
    pedido: null as PedidoPlanificadoParaPaletizado | null,
    pedidoChanged: false,
    inRetrabajo: false,
    /** Null also while the field shows the point's own. */
    ubicacion: null as Ubicacion | null,
  })
  let original: typeof store.tipoEnvasadoElementoProduccionSeleccionado = null

  function InicializarFrm() {
    draft.punto = store.puntoDePaletizadoSeleccionado
    draft.pedido = store.pedidoPlanificadoSeleccionado
    draft.inRetrabajo = !!store.paleEnRetrabajoPuntoPaletizadoSeleccionado
    draft.pedidoChanged = false
    draft.ubicacion = null
    original = store.tipoEnvasadoElementoProduccionSeleccionado
    form.show(original)
    if (!original) form.choose('Familia', selectedPartidaFamilia())
  }

  function PedidoEstablecidoParaPuntoDePaletizado() {
    const pedido = (draft.pedido = store.pedidoPlanificadoSeleccionado)
    const familia = pedido ? pedido.Producto?.Familia : form.familia()
    draft.pedidoChanged = true
    form.show(pedido && { ...pedido, Articulo: pedido.Producto })
    form.choose('Familia', familia ?? null)
  }

  function DesasociarPedidoConPunto() {
    store.pedidoPlanificadoSeleccionado = draft.pedido = null
    draft.pedidoChanged = true
  }

  /** False when a part is missing, which the user is told. */
  function save() {
    const envasado = form.validate()
    if (!envasado) return false
    const { Pale, Articulo, Envase, Marca } = envasado
    store.tipoEnvasadoElementoProduccionSeleccionado = {
      ...(original ?? NEW),
      Pale,
      Articulo,
      Envase,
      Marca,
    }
    store.pedidoPlanificadoSeleccionado = draft.pedido // Cancelling the list of orders empties it.
    return true
  }

  return {
    form,
    draft,
    InicializarFrm,
    PedidoEstablecidoParaPuntoDePaletizado,
    DesasociarPedidoConPunto,
    save,
  }
}
