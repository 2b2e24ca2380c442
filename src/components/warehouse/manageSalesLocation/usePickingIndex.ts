/*
 * Runs the page that opens a document for picking, shows its articles and locations, and makes the
 * sales delivery note. `useDocumentIndex` reads the document and calls back here to check the
 * order, show the list, clear it or open a location. `show` keeps two forms of the same list:
 * `mainData` as received, and `pickingList` in the store, grouped for display. The delivery note
 * goes through a reload, a question, a new read and the write, and afterwards the page starts
 * again with the code it was opened with.
 */
import { TipoDocumento } from '@tillora/common/enums'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import {
  OrigenLista,
  type ListaDeUbicacionesParaRecoleccion,
  type PedidoARecoger,
} from '@tillora/common/warehouse/listas'
import { storeToRefs } from 'pinia'
import { onScopeDispose, ref, shallowRef } from 'vue'
import { reasonOf } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import {
  callGenerateSalesDeliveryNoteFromPickingList,
  callListaDeUbicacionesParaRecoleccion,
  callPedidoVenta,
} from '@/js/services/warehouse/locationLists'
import { useCommercialisationStore } from '@/js/stores/commercialisation'
import { joinNames } from '@/js/utils/joinNames'
import { numberOf } from '../locationLists/listRows'
import { useDocumentIndex } from '../locationLists/useDocumentIndex'
import { BuildPickingList, pickingHeadingOf, pickingSubjectOf } from './pickingList'

export type PickingTab = 'ITEMS' | 'STOCKS'

const SERVIDO = 3

/**
 * Tells the user why an order cannot be picked and returns false. Only the states listed in
 * `refusals`, 0, 2 and 3, are refused; any other state finds no entry there and passes.
 */
function ValidateSalesOrder(pedido?: PedidoARecoger) {
  if (!pedido) {
    BkNotification.Failure(t('salesPicking.orderNotFound'))
    return false
  }
  const number = numberOf(pedido)
  const refusals: Record<number, [text: string, title: string]> = {
    0: [t('salesPicking.proposed.text', { number }), t('salesPicking.proposed.title')],
    2: [t('salesPicking.rejected.text', { number }), t('salesPicking.rejected.title')],
    [SERVIDO]: [t('salesPicking.served.text', { number }), t('salesPicking.served.title')],
  }
  const refusal = refusals[pedido.EstadoPedido]
  if (refusal) BkNotification.Alert(...refusal)
  return !refusal
}

/** `barCode` is the code that the page was opened with, if any. */
export function usePickingIndex(barCode?: string) {
  const { pickingList, filterText } = storeToRefs(useCommercialisationStore())
  /** As the ERP sent it, and as the delivery note needs it. */
  const mainData = shallowRef<ListaDeUbicacionesParaRecoleccion>()
  const tabSelected = ref<PickingTab>('ITEMS')
  const { isActive } = usePage()
  // Set when the scope ends, so that work still waiting on the ERP does not start the page again
  // after the user has left it.
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  const linesAt = ({ Id }: Ubicacion) =>
    pickingList.value?.Lineas.filter(({ Ubicacion }) => Ubicacion.Id === Id) ?? []

  // Returns whether there is a list to show. Without one, the list already on the page is left as
  // it is.
  function show(lista: ListaDeUbicacionesParaRecoleccion | undefined, isReload: boolean) {
    if (!lista) {
      BkNotification.Alert(t('salesPicking.noPickingList.text'), t('salesPicking.noPickingList.title'))
      BkNotification.Alert(t('salesPicking.noList.text'), t('salesPicking.noList.title'))
      return false
    }
    // Both forms are set together, as the delivery note compares and names the list by `mainData`
    // while the page shows `pickingList`.
    mainData.value = lista
    pickingList.value = BuildPickingList(lista)
    if (isReload && !isActive.value) tabSelected.value = 'STOCKS' // The user comes back from a location.
    return true
  }

  function selectTab(tab: PickingTab) {
    // The filter is cleared only on a change to the articles tab. A second tap on that tab keeps
    // the text, and so does going to the stock tab.
    if (tab === 'ITEMS' && tabSelected.value !== tab) filterText.value = ''
    tabSelected.value = tab
  }

  function clear() {
    mainData.value = undefined
    pickingList.value = null
    filterText.value = ''
    tabSelected.value = 'ITEMS'
  }

  // A location without entries is refused with a message, so the details page does not open empty.
  function mayOpen(ubicacion: Ubicacion) {
    if (linesAt(ubicacion).length) return true
    const { Codigo: code, Nombre: name } = ubicacion
    BkNotification.Alert(t('salesPicking.noStock.text', { code, name }), t('salesPicking.noStock.title'))
    return false
  }

  /** An order's id, while the page's own document is read again after its delivery note. */
  let justServed: number | undefined
  // The state is tested first, so a missing order is not taken for a served one while `justServed`
  // is undefined too.
  const isJustServed = (pedido?: PedidoARecoger) =>
    pedido?.EstadoPedido === SERVIDO && pedido.Id === justServed

  const { erp, reload, ...index } = useDocumentIndex({
    flag: 'ResetFrmLocationSales',
    twinPath: '/warehouse/manageShoppingLocation/frmManageShoppingLocation',
    detailsPath: '/warehouse/manageSalesLocation/frmManageSalesLocationDetails',
    tipos: {
      [TipoDocumento.PEDIDO_VENTA]: OrigenLista.PedidoVenta,
      [TipoDocumento.PARTE_PRODUCCION]: OrigenLista.ParteProduccion,
      [TipoDocumento.LISTA_UBICACION_PREPARACION]: OrigenLista.Ninguno,
    },
    origen: {
      kind: TipoDocumento.PEDIDO_VENTA,
      find: callPedidoVenta,
      // The order of the two tests matters: an order just served is turned down silently, before
      // `ValidateSalesOrder` can alert the user that it is already served.
      isUsable: pedido => !isJustServed(pedido) && ValidateSalesOrder(pedido),
    },
    load: callListaDeUbicacionesParaRecoleccion,
    show,
    clear,
    subject: () => pickingSubjectOf(pickingList.value),
    linesAt,
    mayOpen,
  })

  // Drops the present document before reading the code, so nothing of it remains if the page has
  // no code or the reading fails.
  async function StartComponent() {
    index.dropDocument()
    if (barCode) await index.readDocument(barCode)
  }

  async function GenerateSalesDeliveryNote() {
    if (!(await reload())) return // The question is about what has been picked by now, also by others.
    // Taken before the question, because the page may show another document by the time the answer
    // comes.
    const [lista, document] = [mainData.value, index.documentRead()]
    if (!lista || !document) return
    const { name } = pickingHeadingOf(lista)
    const isDone = await erp.operation(
      async steps => {
        const question = {
          title: joinNames(t('salesPicking.deliveryNote.title'), name),
          text: t('salesPicking.deliveryNote.question'),
        }
        // A "no" ends the operation without a result, so no success message follows.
        if (!(await steps.ask(() => confirm(question)))) return
        // The list is read again after the answer, and the note is made from this reading and not
        // from `lista`, which may have aged while the question was open.
        const now = await steps.onNow({
          async read() {
            const listas = await steps.read(
              () => callListaDeUbicacionesParaRecoleccion(document.id, document.tipoDocumento),
              { preloader: t('locationLists.loading') },
            )
            // Keeps two cases apart: a read that gave nothing passes through as it is, while an
            // answer with no list in it becomes null.
            return listas && (listas[0] ?? null)
          },
        })
        if (!now) return
        return steps.writeAction(() => callGenerateSalesDeliveryNoteFromPickingList(now), {
          preloader: t('locationLists.loading'),
          backText: t('salesPicking.deliveryNote.generating'),
          onRefused: refusal =>
            BkNotification.Alert(
              `${t('salesPicking.deliveryNote.failed')}\n\n${reasonOf(refusal)}`,
              t('common.warning'),
            ),
        })
      },
      { what: joinNames(t('salesPicking.deliveryNote.title'), name) },
    )
    if (!isDone) return
    BkNotification.Toast(joinNames(t('salesPicking.deliveryNote.done'), name))
    // Must be set before the page starts again and unset afterwards, so the silent treatment of a
    // served order lasts for this one reading. Later readings of the same order get the usual
    // message.
    justServed = lista.DocumentoOrigen?.Id
    // Starts again only if the page is still in use and shows the same list; otherwise it would
    // replace a document that the user has opened meanwhile.
    if (!isLeft && mainData.value?.Id === lista.Id) await StartComponent()
    justServed = undefined
  }

  return {
    ...index,
    mainData,
    pickingList,
    filterText,
    tabSelected,
    selectTab,
    StartComponent,
    GenerateSalesDeliveryNote,
  }
}
