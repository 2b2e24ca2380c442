import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { computed, ref } from 'vue'
import { usePolling } from '@/composables/usePolling'
import { lineasPedidoText } from './dumpTexts'

/** The orders that are tied to a point stay tied overnight, on a page that may stay open too. */
export function useLineasPedidoText(lineas: () => LineaPedidoVenta[] | null | undefined) {
  const today = ref(new Date())
  usePolling(
    () => (today.value = new Date()),
    1000,
    () => false,
  )
  return computed(() => lineasPedidoText(lineas(), today.value))
}
