/*
 * Opens a location list, looked up by purchase receipt or as a list of its own, and keeps it in
 * the commercialisation store. useDocumentIndex gets the calls and paths it needs, while show
 * decides whether a loaded list is taken. show writes to the store last, so a list that it refuses
 * replaces nothing.
 */
import { TipoDocumento } from '@tillora/common/enums'
import { OrigenLista, type ListaDeUbicaciones } from '@tillora/common/warehouse/listas'
import { storeToRefs } from 'pinia'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callAlbaranCompra, callListaDeUbicaciones } from '@/js/services/warehouse/locationLists'
import { useCommercialisationStore } from '@/js/stores/commercialisation'
import { useDocumentIndex } from '../locationLists/useDocumentIndex'
import { putAwaySubjectOf, stateOf, workingCopyOf } from './putAwayList'

/**
 * Gives false, so that a check can tell the reason and fail in one expression.
 */
function refuse(text: string) {
  BkNotification.Failure(text)
  return false
}

export function usePutAwayIndex() {
  const { locationList } = storeToRefs(useCommercialisationStore())

  function show(loaded: ListaDeUbicaciones | undefined, isReload: boolean) {
    if (!loaded) return refuse(t('putAway.listNotFound'))
    const lista = workingCopyOf(loaded)
    if (!lista.Lineas.length) return refuse(t('putAway.noLocatedLines'))
    // A list may become complete while it is worked on, so a reload takes it; only a first opening
    // refuses it.
    if (!isReload && stateOf(lista) === 'done') return refuse(t('putAway.alreadyComplete'))
    locationList.value = lista
    return true
  }

  const index = useDocumentIndex({
    flag: 'ResetFrmLocation',
    twinPath: '/warehouse/manageSalesLocation/frmManageSalesLocation',
    detailsPath: '/warehouse/manageShoppingLocation/frmManageShoppingLocationDetails',
    tipos: {
      [TipoDocumento.ALBARAN_COMPRA]: OrigenLista.AlbaranCompra,
      [TipoDocumento.LISTA_UBICACION]: OrigenLista.Ninguno,
    },
    origen: {
      kind: TipoDocumento.ALBARAN_COMPRA,
      find: callAlbaranCompra,
      isUsable: albaran => !!albaran || refuse(t('putAway.receiptNotFound')),
    },
    load: callListaDeUbicaciones,
    show,
    clear: () => (locationList.value = null),
    subject: () => putAwaySubjectOf(locationList.value),
    linesAt: ({ Id }) => locationList.value?.Lineas.filter(({ Ubicacion }) => Ubicacion.Id === Id) ?? [],
  })

  return { ...index, locationList }
}
