import { ref } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { callDivisas } from '@/js/services/salesOrders/lookups'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { entorno } from '@/js/stores/entorno'

/** The currency of the working order's customer, or else the company's. Empty until it is known. */
export function useCurrencySymbol() {
  const symbol = ref('')
  const idDivisa = useAppOrdersStore().actualOrder?.Cliente?.Id_Divisa || entorno()?.IdDivisaFuncional

  void useErpCall()
    .read(callDivisas, { background: true })
    .then(divisas => {
      if (divisas) symbol.value = divisas.find(({ Id }) => Id && Id === idDivisa)?.Simbolo ?? '€'
    })

  return symbol
}
