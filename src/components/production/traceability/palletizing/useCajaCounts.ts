/*
 * Reads two box counts from the ERP and keeps the last good answer of each, since a reply without
 * usable data leaves the shown value alone. The count for the current pallet is dropped with that
 * pallet, while the packed counts go by order line and outlive it.
 */
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import { useParamRef } from '@tillora/params'
import { computed, shallowRef, type Ref } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { callEnvasesAsignadosAlPaleEnCursoPorPuntoPaletizado } from '@/js/services/traceability/cajas'
import { callArticulosElaboradosXLineaPedidoVenta } from '@/js/services/traceability/procedimientos/cajas'
import { endsWithLastCaja, type CajaCount, type Pedido } from './work'

const NONE: CajaCount = { assigned: 0, total: 0 }

/** At points with unique box codes: the boxes on the pallet in progress, and those packed for each order line. */
export function useCajaCounts(erp: ErpCall, punto: Ref<PuntoPaletizado | null>) {
  const hidesPacked = useParamRef('NoMostrarEnvasesConfeccionadosUIC')
  const cajas = shallowRef(NONE)
  const byLineaPedido = shallowRef(new Map<number, number>())
  const showsPacked = computed(() => !!punto.value?.UtilizarUIC && !hidesPacked.value)

  async function countOnPale({ background = true } = {}) {
    const current = punto.value
    // Points that end with the last box are left out too, so `cajas` stays as it was there.
    if (!current?.UtilizarUIC || endsWithLastCaja(current)) return
    const reply = await erp.readReply(() => callEnvasesAsignadosAlPaleEnCursoPorPuntoPaletizado(current.Id), {
      background,
      latest: 'cajas',
    })
    if (!reply?.Valor || !reply.Tag) return
    const assigned = reply.Tag.ArticuloElaborado?.length ?? 0
    // A `Cantidad` that is missing, unreadable or 0 falls back to the assigned boxes: 12 boxes
    // with "48" give 12 of 48, without it 12 of 12.
    cajas.value = {
      assigned,
      total: parseInt(`${reply.Tag.PuntoPaletizadoRegistro?.Cantidad}`, 10) || assigned,
    }
  }

  async function countPacked(pedidos: Pedido[]) {
    if (!showsPacked.value || !pedidos.length) return
    const ids = pedidos.map(({ IdLineaPedidoVenta }) => IdLineaPedidoVenta).join()
    const rows = await erp.read(() => callArticulosElaboradosXLineaPedidoVenta(ids), {
      background: true,
      latest: 'packed',
    })
    // The new map replaces the old one whole, so a line the reply leaves out shows as 0 in
    // `packedOf`.
    if (rows) byLineaPedido.value = new Map(rows.map(row => [row.Id, row.EnvasesConfeccionados]))
  }

  return {
    cajas,
    countOnPale,
    countPacked,
    /** Undefined where they are not shown. */
    packedOf: ({ IdLineaPedidoVenta }: Pedido) =>
      showsPacked.value ? (byLineaPedido.value.get(IdLineaPedidoVenta) ?? 0) : undefined,
    forgetPale() {
      erp.forget('cajas')
      cajas.value = NONE
    },
  }
}
