/*
 * Keeps the planning incidents of one production line as the ERP has them, and sends the user's
 * answer to one of them. The list is fetched anew when the line changes and by polling. `settle`
 * decides which line and quantity go out, and `send` first reads the incidents again to compare
 * them with what was shown, then writes. Incidents are matched by type, order line and production
 * part, and counting those alike before and after tells whether a write got through.
 */
import { sameRecord } from '@tillora/common/entidad'
import { TipoIncidenciaPlanificacionLineaPedidoVenta as Tipo } from '@tillora/common/traceability/enumeradosTA'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type {
  GestionIncidenciaPlanificacionLineaPedidoVenta as Resolution,
  IncidenciaPlanificacion,
} from '@tillora/common/traceability/planificacion'
import { shallowRef, watch } from 'vue'
import { toastRefusal, type ErpCall } from '@/composables/useErpCall'
import { usePolling } from '@/composables/usePolling'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import {
  callGestionarIncidenciasPlanificacionLineaPedidoVenta,
  callObtenerIncidenciasPlanificacion,
} from '@/js/services/traceability/gestionPedidos/planificacion'

export interface IncidenciasProps {
  productionLine: LineaProduccion
  /** Seconds; 0 for never. */
  automaticUpdateInterval: number
  erp: ErpCall
}

/** With the line for which it was fetched. */
export type Incidencia = IncidenciaPlanificacion & { linea: LineaProduccion }

export const changesQuantity = ({ Tipo: tipo }: Pick<Incidencia, 'Tipo'>) =>
  tipo === Tipo.AUMENTO || tipo === Tipo.DISMINUCION

/** The ERP gives an incident no id, so this may be said of several. */
const isSettledBy = (sent: Resolution) => (incidencia: IncidenciaPlanificacion) =>
  incidencia.Tipo === sent.TipoIncidencia &&
  sameRecord(incidencia.LineaPedidoVenta, sent.LineaPedidoVenta) &&
  incidencia.ParteProduccion?.Id === sent.ParteProduccion?.Id

const palesOf = ({ CantidadPalesPendientesAsignar }: IncidenciaPlanificacion) =>
  CantidadPalesPendientesAsignar

export function useIncidencias(
  props: IncidenciasProps,
  sheet: { isOpen: () => boolean; close: () => void },
  onChange: () => void,
) {
  // Replace the array instead of changing it in place: a shallow ref does not notice a push.
  const incidencias = shallowRef<Incidencia[]>([])

  /** Tells whether the list is known to be the ERP's. */
  async function UpdateMainData() {
    // Taken before the call, so that each incident carries the line it was asked for even if the
    // prop changes meanwhile.
    const linea = props.productionLine
    const loaded = await props.erp.readAction(() => callObtenerIncidenciasPlanificacion(linea.Id), {
      background: true,
      latest: 'incidencias',
      onRefused: () => (incidencias.value = []),
    })
    // `null` is an answer too and means no incidents. `undefined` leaves the list alone and gives
    // false, so that `look` draws no conclusion from it.
    if (loaded !== undefined) incidencias.value = (loaded ?? []).map(incidencia => ({ ...incidencia, linea }))
    return loaded !== undefined
  }

  watch(
    () => props.productionLine.Id,
    () => {
      // Emptied before the fetch, or the former line's incidents would stay on screen until it
      // ends, or for good if it fails.
      incidencias.value = []
      sheet.close()
      void UpdateMainData()
    },
    { immediate: true },
  )
  // The interval is read once, at setup: 30 seconds become 30,000 ms, and a later change of the
  // prop has no effect here.
  usePolling(
    UpdateMainData,
    props.automaticUpdateInterval * 1000,
    () => sheet.isOpen() || props.erp.busy.value,
  )

  /** The next count may fail, and this one must not be offered again. */
  function takeOff(sent: Resolution) {
    // Of two alike both go, and the next load brings back what the ERP still holds.
    incidencias.value = incidencias.value.filter(incidencia => !isSettledBy(sent)(incidencia))
    sheet.close()
    onChange()
  }

  function send(
    incidencia: Incidencia,
    LineaProduccion: LineaProduccion,
    CantidadPales: number,
    preloader: string,
  ) {
    const { linea, LineaPedidoVenta, ParteProduccion, Tipo: TipoIncidencia, Mensaje } = incidencia
    const resolution = { LineaPedidoVenta, ParteProduccion, TipoIncidencia, CantidadPales, LineaProduccion }
    /** How many of its kind there are, with this one. */
    let alike = 1
    return props.erp.operation(
      async (steps, sent) => {
        // Tells a failed read from one that found the incident gone; only the latter closes the
        // sheet.
        let isRead = false
        const isAsShown = await steps.onNow({
          async read() {
            const now = await steps.readAction(() => callObtenerIncidenciasPlanificacion(linea.Id), {
              preloader,
              mayBeNone: true,
            })
            isRead = now !== undefined
            const found = now?.filter(isSettledBy(sent)) ?? []
            // Counted just before the write, as the number that `look` compares with.
            alike = found.length
            // One with the quantity shown is preferred. With 5 shown and the ERP holding 3 and 5,
            // the 5 is taken; holding only 3, that one is compared and differs. `null` stands for
            // gone, `undefined` for unread.
            return isRead
              ? (found.find(one => palesOf(one) === palesOf(incidencia)) ?? found[0] ?? null)
              : undefined
          },
          shown: incidencia,
          // Other kinds have no quantity that matters, so an empty record leaves nothing to
          // differ.
          judgedBy: (one): Record<string, number> =>
            changesQuantity(one) ? { [t('common.pallets')]: palesOf(one) } : {},
        })
        if (!isAsShown) return void (isRead && sheet.close()) // Unread, it keeps the chosen line for another try.
        return steps.writeReply(() => callGestionarIncidenciasPlanificacionLineaPedidoVenta([sent]), {
          preloader,
        })
      },
      {
        subject: `planificacion:${LineaPedidoVenta?.Id}`,
        counts: {
          as: 'incidencia',
          what: Mensaje,
          sent: resolution,
          onDone: takeOff,
          // With 2 alike before, 1 left means done and 2 means not done. A failed load gives
          // undefined, so the outcome stays open.
          async look(sent) {
            if (await UpdateMainData()) return incidencias.value.filter(isSettledBy(sent)).length < alike
          },
        },
      },
    )
  }

  async function settle(incidencia: Incidencia, chosen: LineaProduccion | null) {
    const isQuantity = changesQuantity(incidencia)
    if (isQuantity && !chosen)
      return BkNotification.Failure(
        t('production.manageProductionLines.incidentsPopup.confirmation.lineNotSelectedToastText'),
      )

    // Only an increase or decrease needs a line chosen by the user. The others go out with 0
    // pallets and the line they were fetched for.
    const reply = await (isQuantity
      ? send(incidencia, chosen!, incidencia.CantidadPalesPendientesAsignar, t('common.updatingQuantities'))
      : send(
          incidencia,
          incidencia.linea,
          0,
          t('production.manageProductionLines.incidentsPopup.confirmation.preloaderTextChangePackage'),
        ))
    if (!reply) return
    if (reply.Valor) {
      shieldUntilSeen() // One more tap would reach the board, or open another page.
      return BkNotification.Toast(reply.Mensaje)
    }
    // A refusal may mean that the list is out of date, so it is fetched again.
    toastRefusal(reply)
    sheet.close()
    await UpdateMainData()
  }

  return { incidencias, UpdateMainData, settle }
}
