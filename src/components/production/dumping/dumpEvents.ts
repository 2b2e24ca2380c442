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

/** For the end of each such request, also when nobody waits for it any more. */
export const announceMovimiento = () => eventBus.emit('movimientoRealizado')
