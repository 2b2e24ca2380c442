import { Unsent, unsentIfOffline } from '@/js/common/erp/failures'
import { connectivity } from '@/js/device/connectivity'
import eventBus from '@/js/event-bus'

declare module '@/js/event-bus' {
  interface EventBusEvents {
    /** Whether the default line or point is another one now. */
    configuracionVolcadoMercanciaActualizada: boolean
    /** Goods have gone onto a line or come back from it; or may have, when the ERP did not answer. */
    movimientoRealizado: undefined
    PCVistaVolcarPartida_mercanciaVolcada: undefined
    frmRecuperarMercanciaVolcadaVistaPartida_movimientoRealizado: undefined
    destrioModificado: undefined
  }
}

export const announceMovimiento = () => eventBus.emit('movimientoRealizado')

/** For each such request, also when nobody waits for it any more. What was not sent has moved nothing. */
export function announcingEnd<Reply>(request: Promise<Reply>, announce = announceMovimiento) {
  const wasOffline = !connectivity.isOnline()
  void request.then(announce, error => unsentIfOffline(error, wasOffline) instanceof Unsent || announce())
  return request
}
