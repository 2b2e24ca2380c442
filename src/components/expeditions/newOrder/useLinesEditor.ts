/*
 * Gathers lines from sales orders and lets reserved pallets be ticked for them. `take` adds the
 * lines, `loadReservas` fetches the pallets of one line, and `submit` turns the ticks into slots
 * and passes the result to `goOn` of `useDraft`. Until then the ticks live in `reservas`, apart
 * from the lines, and `idPedidoOf` is the key that joins the two.
 */
import { sameRecord } from '@tillora/common/entidad'
import type {
  LineaExpedicion,
  LineaPedidoDisponible,
  ReservaPaleLineaPedidoVenta,
} from '@tillora/common/sales/expedicion'
import { computed, reactive } from 'vue'
import { toastConnectionFailed } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callReservedSerialNumbersXSalesOrderLines } from '@/js/services/expeditions/reservations'
import { CON_PEDIDO } from '../expeditionKind'
import { numberOf } from '../ordenCarga'
import { lineaFor, newPosicion } from './draft'
import { useDraft, type DraftProps } from './useDraft'

export type TickedReserva = ReservaPaleLineaPedidoVenta & { seleccionada: boolean }

export interface LinesEditorProps extends DraftProps {
  /** The header page has come back: its lines start over. */
  clearDescgloses?: boolean
}

/**
 * Lines without a sales order line all get 0, and so would share one entry in `reservas` and count
 * as the same line in `take`.
 */
export const idPedidoOf = ({ LineaPedidoVenta }: LineaExpedicion) => LineaPedidoVenta?.Id ?? 0

export function useLinesEditor(props: LinesEditorProps) {
  const { erp, lineas, remove, goOn, goBack } = useDraft(props, CON_PEDIDO)
  /** By order line, as is `loading`. */
  const reservas = reactive(new Map<number, TickedReserva[]>())
  const loading = reactive(new Set<number>())
  // Only a count of exactly 0 blocks the way; a line whose `CantidadPales` is not set passes.
  const canGoOn = computed(
    () => lineas.value.length > 0 && lineas.value.every(({ CantidadPales }) => CantidadPales !== 0),
  )

  if (props.clearDescgloses)
    lineas.value = (props.expeditionDocument?.Lineas ?? []).map(linea => ({
      ...linea,
      CantidadPales: linea.CantidadTotalPales,
      Desglose: [],
    }))

  function take(disponibles: LineaPedidoDisponible[]) {
    for (const disponible of disponibles) {
      const linea = lineaFor(disponible)
      // Looks at the lines pushed earlier in this loop too, so a repeated entry within
      // `disponibles` is also added just once.
      if (lineas.value.some(other => idPedidoOf(other) === idPedidoOf(linea))) continue
      reservas.delete(idPedidoOf(linea)) // It may have been here before, with ticks.
      lineas.value.push(linea)
    }
  }

  async function loadReservas(linea: LineaExpedicion) {
    const id = idPedidoOf(linea)
    loading.add(id)
    const loaded = await erp.read(() => asListOrNone(callReservedSerialNumbersXSalesOrderLines(id)), {
      latest: `reservas:${id}`,
      preloader: false,
      tellFailure: toastConnectionFailed,
    })
    loading.delete(id)
    // After a failed read the former list and its ticks stay. An empty list is truthy and does
    // replace them.
    if (!loaded) return
    // A free pallet counts as 0 and a reserved one as 1. The sort is stable, so the order within
    // each group is kept.
    const freeFirst = [...loaded].sort(
      (a, b) => Number(!!a.ReservaExpedicion) - Number(!!b.ReservaExpedicion),
    )
    // Read after the wait, so that ticks set while the list was loading are carried over as well.
    // A pallet that has been reserved meanwhile loses its tick below.
    const ticked = reservas.get(id)?.filter(({ seleccionada }) => seleccionada) ?? []
    reservas.set(
      id,
      freeFirst.map(reserva => ({
        ...reserva,
        seleccionada:
          !reserva.ReservaExpedicion &&
          ticked.some(({ UnidadContenedora }) => sameRecord(UnidadContenedora, reserva.UnidadContenedora)),
      })),
    )
  }

  // Returns a copy, so a refused `submit` leaves the line untouched. A line whose pallets were
  // never loaded gets no slots.
  function withTicked(linea: LineaExpedicion) {
    const ticked = reservas.get(idPedidoOf(linea))?.filter(({ seleccionada }) => seleccionada) ?? []
    return { ...linea, Desglose: ticked.map(({ UnidadContenedora }) => newPosicion(UnidadContenedora)) }
  }

  function submit() {
    const ready = lineas.value.map(withTicked)
    // For a new order the count must cover the ticks: 3 ticked with a count of 2 is wrong. For an
    // existing order the bound is 0, so the same line passes and only a negative count fails.
    const wrong = ready.find(
      ({ Desglose, CantidadPales = 0 }) => CantidadPales < (props.editable ? 0 : Desglose.length),
    )
    if (!wrong) return goOn(ready)
    const salesOrder = numberOf(wrong.LineaPedidoVenta?.PedidoVenta)
    BkNotification.Failure(
      wrong.Desglose.length
        ? t('commercialization.info.morePalletsTickedThanCounted', { salesOrder })
        : t('commercialization.info.palletsQuantityCannotBeHigherThanAvailable', { salesOrder }),
    )
  }

  return { lineas, reservas, loading, canGoOn, take, remove, loadReservas, submit, goBack }
}
