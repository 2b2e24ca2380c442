import type { AlertaNotificacion } from '@tillora/common/alertas'
import mitt from 'mitt'
import type { QRScannerStatus } from '@/js/device/cameraScanner/types'

/** Names and payloads. An area adds its own with `declare module '@/js/event-bus'`. */
export interface EventBusEvents {
  openingScanner: QRScannerStatus
  closingScanner: undefined
  /** A clocking was saved, or may have been. */
  'new-record-done': undefined
  'open-notification-show-alert': undefined
  PCVisorDeAlertasYNotificaciones_actualizarNumeroAlertas: undefined
  /** The one routine that the app knows of those that a planning message may ask for. */
  actualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido: undefined
  'push-notification-received': { title: string; message: string; Alerta?: AlertaNotificacion }
}

/** `off` with a name alone also removes the handlers of others: components listen through `useBusEvent`. */
const eventBus = mitt<Pick<EventBusEvents, keyof EventBusEvents>>()

export default eventBus
