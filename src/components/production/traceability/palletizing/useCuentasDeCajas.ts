/*
 * Keeps box counts for a palletizing point, filled by two background reads that the caller starts.
 * One counts the boxes of the pallet in progress and the other asks for a whole list of order
 * lines in a single call. Both do nothing at points without `UtilizarUIC`, and the second also
 * stops when the parameter hides its figures.
 */
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import { useParamRef } from '@tillora/params'
import { computed, shallowRef, type Ref } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { callEnvasesAsignadosAlPaleEnCursoPorPuntoPaletizado } from '@/js/services/traceability/cajas'
import { callArticulosElaboradosXLineaPedidoVenta } from '@/js/services/traceability/procedimientos/cajas'
import { terminaConUltimaCaja, type CuentaDeCajas, type Pedido } from './trabajo'

const NINGUNA: CuentaDeCajas = { asignadas: 0, total: 0 }

/** At points with unique box codes: the boxes on the pallet in progress, and those packed for each order line. */
export function useCuentasDeCajas(erp: ErpCall, punto: Ref<PuntoPaletizado | null>) {
  const ocultarConfeccionados = useParamRef('NoMostrarEnvasesConfeccionadosUIC')
  const cajas = shallowRef(NINGUNA)
  const porLineaDePedido = shallowRef(new Map<number, number>())
  const muestraConfeccionados = computed(() => !!punto.value?.UtilizarUIC && !ocultarConfeccionados.value)

  async function contarDelPale() {
    const actual = punto.value
    // `actual` is taken once, so the check and the request concern the same point even if the
    // choice changes meanwhile.
    if (!actual?.UtilizarUIC || terminaConUltimaCaja(actual)) return
    const respuesta = await erp.readReply(
      () => callEnvasesAsignadosAlPaleEnCursoPorPuntoPaletizado(actual.Id),
      {
        background: true,
        latest: 'cajas',
      },
    )
    if (!respuesta?.Valor || !respuesta.Tag) return
    const asignadas = respuesta.Tag.ArticuloElaborado?.length ?? 0
    // `parseInt` gives NaN for a missing `Cantidad`, and `||` then takes `asignadas`, as it does
    // for 0: 5 boxes without a quantity show as 5 of 5.
    cajas.value = {
      asignadas,
      total: parseInt(`${respuesta.Tag.PuntoPaletizadoRegistro?.Cantidad}`, 10) || asignadas,
    }
  }

  async function contarConfeccionados(pedidos: Pedido[]) {
    if (!muestraConfeccionados.value || !pedidos.length) return
    const ids = pedidos.map(({ IdLineaPedidoVenta }) => IdLineaPedidoVenta).join()
    const filas = await erp.read(() => callArticulosElaboradosXLineaPedidoVenta(ids), {
      background: true,
      latest: 'confeccionados',
    })
    if (filas) porLineaDePedido.value = new Map(filas.map(fila => [fila.Id, fila.EnvasesConfeccionados]))
  }

  return {
    cajas,
    contarDelPale,
    contarConfeccionados,
    /** Undefined where they are not shown. */
    confeccionadosDe: ({ IdLineaPedidoVenta }: Pedido) =>
      muestraConfeccionados.value ? (porLineaDePedido.value.get(IdLineaPedidoVenta) ?? 0) : undefined,
    // Uses the same key as the read in `contarDelPale`; the counts by order line are kept.
    olvidarPale() {
      erp.forget('cajas')
      cajas.value = NINGUNA
    },
  }
}
