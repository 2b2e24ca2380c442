import { TipoIncidenciaPlanificacionLineaPedidoVenta as Tipo } from '@tillora/common/traceability/enumeradosTA'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { IncidenciaPlanificacion } from '@tillora/common/traceability/planificacion'
import { shallowRef, watch } from 'vue'
import { forgetUnconfirmed, toastRefusal, type ErpCall } from '@/composables/useErpCall'
import { usePolling } from '@/composables/usePolling'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callGestionarIncidenciasPlanificacionLineaPedidoVenta,
  callObtenerIncidenciasPlanificacion,
} from '@/js/services/traceability/gestionPedidos/planificacion'
import { logError } from '@/js/utils/log'

export interface IncidenciasProps {
  productionLine: LineaProduccion
  /** Seconds; 0 for never. */
  automaticUpdateInterval: number
  erp: ErpCall
}

/** With the line for which it was fetched. */
export type Incidencia = IncidenciaPlanificacion & { linea: LineaProduccion }

export const changesQuantity = ({ Tipo: tipo }: Incidencia) =>
  tipo === Tipo.AUMENTO || tipo === Tipo.DISMINUCION

/** The ERP gives an incident no id. */
export const keyOf = ({ Tipo, LineaPedidoVenta, ParteProduccion }: Incidencia) =>
  `incidencia:${Tipo}-${LineaPedidoVenta?.Id}-${ParteProduccion?.Id}`

export function useIncidencias(
  props: IncidenciasProps,
  sheet: { isOpen: () => boolean; close: () => void },
  onChange: () => void,
) {
  const incidencias = shallowRef<Incidencia[]>([])

  /** Tells whether the list is known to be the ERP's. */
  async function UpdateMainData() {
    const linea = props.productionLine
    const loaded = await props.erp.readAction(() => callObtenerIncidenciasPlanificacion(linea.Id), {
      background: true,
      latest: 'incidencias',
      onRefused: () => (incidencias.value = []),
    })
    if (loaded !== undefined) incidencias.value = (loaded ?? []).map(incidencia => ({ ...incidencia, linea }))
    return loaded !== undefined
  }

  watch(
    () => props.productionLine.Id,
    () => {
      incidencias.value = []
      sheet.close()
      void UpdateMainData()
    },
    { immediate: true },
  )
  usePolling(
    UpdateMainData,
    props.automaticUpdateInterval * 1000,
    () => sheet.isOpen() || props.erp.busy.value,
  )

  function showSettled() {
    sheet.close()
    onChange()
  }

  function send(
    incidencia: Incidencia,
    LineaProduccion: LineaProduccion,
    CantidadPales: number,
    preloader: string,
  ) {
    const { LineaPedidoVenta, ParteProduccion, Tipo: TipoIncidencia } = incidencia
    const resolution = { LineaPedidoVenta, ParteProduccion, TipoIncidencia, CantidadPales, LineaProduccion }
    const key = keyOf(incidencia)
    return props.erp.writeReply(() => callGestionarIncidenciasPlanificacionLineaPedidoVenta([resolution]), {
      preloader,
      askBeforeRepeat: { key, onAlreadyDone: showSettled },
      async reload() {
        if (!(await UpdateMainData())) return
        forgetUnconfirmed(key)
        if (!incidencias.value.map(keyOf).includes(key)) showSettled()
      },
    })
  }

  async function settle(incidencia: Incidencia, chosen: LineaProduccion | null) {
    const isQuantity = changesQuantity(incidencia)
    if (isQuantity && !chosen)
      return BkNotification.Failure(
        t('production.manageProductionLines.incidentsPopup.confirmation.lineNotSelectedToastText'),
      )

    if (isQuantity || incidencia.Tipo === Tipo.CAMBIOENVASE) {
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
        BkNotification.Toast(reply.Mensaje)
        // The next count may fail, and this one must not be offered again.
        incidencias.value = incidencias.value.filter(other => keyOf(other) !== keyOf(incidencia))
        return showSettled()
      }
      toastRefusal(reply)
    } else logError(new Error('Incidencia sin definición de tipo'))
    sheet.close()
    await UpdateMainData()
  }

  return { incidencias, UpdateMainData, settle }
}
