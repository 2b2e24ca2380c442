import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { computed } from 'vue'
import { useToday } from '@/composables/useToday'
import { lineasPedidoText } from './dumpTexts'

/** The orders that are tied to a point stay tied overnight. */
export function useLineasPedidoText(lineas: () => LineaPedidoVenta[] | null | undefined) {
  const today = useToday()
  return computed(() => lineasPedidoText(lineas(), today.value))
}
