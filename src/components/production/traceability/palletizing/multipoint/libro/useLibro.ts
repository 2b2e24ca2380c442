import { unsavedKeys } from '@tillora/common/storage/webStorage'
import { storeToRefs } from 'pinia'
import { computed, reactive, watch, type Ref } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'
import type { Libro } from './libro'

const comoLista = <Entrada>(guardada: Ref<Entrada[] | null>) =>
  computed({ get: () => guardada.value ?? [], set: lista => (guardada.value = lista) })

/** The book as the store keeps it: all changes of one step reach the storage in one write. */
export function useLibro() {
  const store = storeToRefs(useTraceabilityStore())
  const guardadas = {
    mercancia: store.coleccionMercanciaIncluidaEnPale,
    envasados: store.coleccionTiposDeEnvasadosEstablecidosEnLosPuntosDePaletizado,
    pedidos: store.coleccionPedidosAsignadosEnPuntosDePaletizado,
    sinConfirmar: store.coleccionFinesDePaleSinConfirmar,
  }
  const libro: Libro = reactive({
    mercancia: comoLista(guardadas.mercancia),
    envasados: comoLista(guardadas.envasados),
    pedidos: comoLista(guardadas.pedidos),
    sinConfirmar: comoLista(guardadas.sinConfirmar),
  })
  const vaciarLibro = () => Object.values(guardadas).forEach(lista => (lista.value = null))

  // The app tells of a full storage once, maybe hours ago. From here on it would cost goods.
  let avisado = false
  watch(
    () => unsavedKeys.has('traceability') && libro.mercancia.length > 0,
    enPeligro => {
      if (enPeligro && !avisado) BkNotification.Alert(t('storage.notSaved'), t('storage.title'))
      avisado ||= enPeligro
    },
    { immediate: true },
  )

  return { libro, vaciarLibro }
}
