import { unsavedKeys } from '@tillora/common/storage/webStorage'
import { storeToRefs } from 'pinia'
import { computed, reactive, watch, type Ref } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'
import type { Ledger } from './ledger'

const asList = <Entry>(saved: Ref<Entry[] | null>) =>
  computed({ get: () => saved.value ?? [], set: list => (saved.value = list) })

/** The ledger as the store keeps it: all changes of one step reach the storage in one write. */
export function useLedger() {
  const store = storeToRefs(useTraceabilityStore())
  const lists = {
    mercancia: store.coleccionMercanciaIncluidaEnPale,
    envasados: store.coleccionTiposDeEnvasadosEstablecidosEnLosPuntosDePaletizado,
    pedidos: store.coleccionPedidosAsignadosEnPuntosDePaletizado,
    ubicaciones: store.coleccionUbicacionesEnPuntosDePaletizado,
  }
  const ledger: Ledger = reactive({
    mercancia: asList(lists.mercancia),
    envasados: asList(lists.envasados),
    pedidos: asList(lists.pedidos),
    ubicaciones: asList(lists.ubicaciones),
  })
  /** Where its pallets go is a matter of the point, not of the work that it has. */
  function clearWork() {
    lists.mercancia.value = lists.envasados.value = lists.pedidos.value = null
  }

  // The app tells of a full storage once, maybe hours ago. From here on it would cost goods.
  let hasWarned = false
  watch(
    () => unsavedKeys.has('traceability') && ledger.mercancia.length > 0,
    isAtRisk => {
      if (isAtRisk && !hasWarned) BkNotification.Alert(t('storage.notSaved'), t('storage.title'))
      hasWarned ||= isAtRisk
    },
    { immediate: true },
  )

  return { ledger, clearWork }
}
