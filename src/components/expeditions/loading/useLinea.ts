/*
 * Holds the state that the loading page's other composables share: the current line, the lists
 * derived from it and the ways off the page. Accepted changes are put on the line at once through
 * changePosicion, while reload replaces the whole line with what the ERP has. A counter of changes
 * keeps the two apart, so that a slow reply cannot undo a newer change. Pallets reserved for the
 * order line come from a separate request and are filtered against the line's own slots.
 */
import type { LineaExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import { useParamRef } from '@tillora/params'
import { computed, ref, shallowRef } from 'vue'
import { useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { useLoadedList } from '@/composables/useLoadedList'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callReservedSerialNumbersXSalesOrderLines } from '@/js/services/expeditions/reservations'
import { LIST_PATH, type ExpeditionKind } from '../expeditionKind'
import { fetchOrden, isFinalizada, subjectOf } from '../ordenCarga'
import { useOutcome } from '../reading/useOutcome'
import { findLinea, rowsOf, withPosicion } from './posiciones'

/**
 * Taken from what useLinea returns, so adding or removing a member there changes what the other
 * composables can use.
 */
export type LineaState = ReturnType<typeof useLinea>

interface Reload {
  isQuiet?: boolean
  steps?: ErpSteps
}

/** The line of the loading page, and its three lists of pallets. */
export function useLinea(handed: LineaExpedicion, orden: OrdenCarga, kind: ExpeditionKind) {
  const { stack, isActive } = usePage()
  const erp: ErpCall = useErpCall({ subject: subjectOf(orden), reload: () => reload() })
  const outcome = useOutcome(kind.text)
  const isContinuous = useParamRef('LecturaContinuaCargasExpediciones')
  // Shallow: the lists below follow only when linea.value is replaced, not when something inside
  // the line is altered.
  const linea = shallowRef(handed)
  const isFinished = ref(isFinalizada(orden))
  const changes = ref(0)
  const { rows: reservasDelPedido, reload: loadDelPedido } = useLoadedList(({ read }, options) => {
    // A line without a sales order line has no such reservations, so null is given and no request
    // is made.
    const id = linea.value.LineaPedidoVenta?.Id
    return id ? read(() => asListOrNone(callReservedSerialNumbersXSalesOrderLines(id)), options) : null
  })

  const cargados = computed(() => rowsOf(linea.value, 'loaded'))
  const reservados = computed(() => rowsOf(linea.value, 'reserved'))
  /** Reserved for the order line, and on no loading order. */
  const sinReserva = computed(() =>
    typeof reservasDelPedido.value === 'string'
      ? reservasDelPedido.value
      : reservasDelPedido.value.filter(
          ({ ReservaExpedicion, UnidadContenedora: { Id } }) =>
            !ReservaExpedicion &&
            !linea.value.Desglose.some(({ UnidadContenedora }) => UnidadContenedora?.Id === Id),
        ),
  )

  /** The document page below loads the order when it is shown, and keeps its open groups and unsaved signatures. */
  const toDocument = () =>
    isActive.value &&
    (stack.pages.value.at(-2)?.path === kind.paths.document
      ? stack.back()
      : stack.returnTo(kind.paths.document, { expeditionDocument: handed.Expedicion ?? orden, reload: true }))
  // Once the page has been left, a late reply must not move the user, so nothing happens then.
  const toList = () => isActive.value && stack.returnTo(LIST_PATH, { reload: true })

  /** For what the ERP has accepted. */
  function changePosicion(change: Parameters<typeof withPosicion>[1]) {
    linea.value = withPosicion(linea.value, change)
    // Must go up with each change, since reload compares it to find out whether its reply is
    // outdated.
    changes.value++
  }

  const reloadDelPedido = async () => isActive.value && loadDelPedido()

  /** Whether `linea` is what the ERP has now. With `steps` also once the page has been left. */
  async function reload({ isQuiet = false, steps }: Reload = {}): Promise<boolean> {
    // Passing steps means that an operation under way needs the answer, even when nobody looks at
    // the page.
    if (!isActive.value && !steps) return false
    const changesBefore = changes.value
    const loaded = await (steps ?? erp).read(() => fetchOrden(orden), {
      latest: 'linea',
      preloader: !isQuiet && !isContinuous.value && kind.text('common.loadingData'),
    })
    // Undefined is a read without a usable answer, and the line stays as it was. A null order goes
    // on and is told as gone.
    if (loaded === undefined) return false
    // If the counter was 4 at the request and a pallet was loaded meanwhile, it is now 5: the
    // reply is dropped and the order is read again.
    if (changes.value !== changesBefore) return reload({ isQuiet, steps }) // The reply may lack that change.

    isFinished.value = isFinalizada(loaded)
    const found = findLinea(loaded?.Lineas ?? [], linea.value)
    // Replacing the line makes loaded and reserved pallets follow; the order line's reservations
    // need their own request, which is not waited for.
    if (found) {
      linea.value = found
      void reloadDelPedido()
      return true
    }
    BkNotification.Alert(
      t(loaded ? 'commercialization.info.lineIsGone' : 'commercialization.info.loadingOrderIsGone'),
      kind.text('common.warning'),
    )
    // The document can still be shown when only the line is gone. Without the order, only the list
    // is left.
    await (loaded ? toDocument() : toList())
    return false
  }

  onPageShown(reloadDelPedido)

  return {
    orden,
    kind,
    erp,
    outcome,
    isContinuous,
    linea,
    isFinished,
    changes,
    cargados,
    reservados,
    sinReserva,
    changePosicion,
    reload,
    reloadDelPedido,
    toDocument,
    toList,
  }
}
