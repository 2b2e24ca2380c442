import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { EstadoUnidadLogisticaPicking, ReservaEliminar } from '@tillora/common/traceability/picking'
import { cargaDe } from '@tillora/common/respuesta'
import { useParamRef } from '@tillora/params'
import type { ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callConsultarEstadoULParaUsoPicking,
  callEliminarReservaDePaleLineaPedidoParaPicking,
} from '@/js/services/traceability/picking'
import { pedidoParams } from '../pickingTexts'
import type { PaleUse } from './readPale'

export type Ask = (title: string, text: string) => Promise<boolean> | undefined

export interface PaleCheck {
  erp: ErpSteps
  pale: UnidadContenedora
  /** The order that is being picked, if there is one. */
  idPedido?: number
  stillWanted?: () => boolean
}

const keepsReservas = () => useParamRef('MantenerReservaPaleOrigenTraspasoMovilidad').value
const mayReplan = () => useParamRef('ReplanificarCantidadPaleTraspasadoOReprocesado').value

export const refuse = (reason: string) => void BkNotification.Failure(reason)

/** A refusal is how the ERP says that there are no reservations. */
async function GETInfoPickingUL({ erp, pale, idPedido, stillWanted }: PaleCheck, preloader: string | false) {
  const estado = await erp.read(
    async (): Promise<EstadoUnidadLogisticaPicking> => {
      const reply = await callConsultarEstadoULParaUsoPicking(pale.Id)
      return (reply.Valor && cargaDe(reply)?.[0]) || {}
    },
    { preloader, backText: '', stillWanted },
  )
  if (!estado) return
  const lineas = (estado.Reservas ?? []).flatMap(({ LineaPedidoVenta: linea }) =>
    linea?.PedidoVenta ? linea : [],
  )
  return {
    ...estado,
    inOtherPedido: lineas.find(({ PedidoVenta }) => PedidoVenta.Id !== idPedido),
    isInPedido: lineas.some(({ PedidoVenta }) => PedidoVenta.Id === idPedido),
  }
}

/** For an order, boxes go only onto a pallet that is reserved already, and not for another order. */
export async function ValidateUsePaleInBase(check: PaleCheck) {
  const estado = await GETInfoPickingUL(check, false)
  if (!estado) return
  if (!estado.Reservas?.length) return refuse(t('commercialization.picking.palletizing.info.noReservation'))
  if (estado.inOtherPedido)
    return refuse(
      t(
        'commercialization.picking.palletizing.info.reservationInOtherOrder',
        pedidoParams(estado.inOtherPedido),
      ),
    )
  return true
}

export async function RemoveReservationPale(erp: ErpSteps, reserva: ReservaEliminar) {
  const isRemoved = await erp.writeAction(
    () => callEliminarReservaDePaleLineaPedidoParaPicking([reserva], false),
    {
      preloader: t('commercialization.picking.palletizing.removeReservation.preloaderText'),
      backText: '',
      onRefused: () => refuse(t('commercialization.picking.palletizing.removeReservation.error')),
    },
  )
  if (isRemoved) BkNotification.Toast(t('commercialization.picking.palletizing.removeReservation.success'))
  return isRemoved
}

function reservaToRemove(use: PaleUse, { Id }: UnidadContenedora, estado: EstadoUnidadLogisticaPicking) {
  return {
    Reserva: { Id: 0 },
    UnidadContenedoraOrigenTraspaso:
      (use === 'reservation' && estado.UnidadContenedoraOrigenTraspaso) || null,
    UnidadContenedora: (use === 'reprocessing' && estado.UnidadLogistica) || { Id },
  }
}

/** Undefined when the pallet must not be used. `origen` is the line of another order that it is taken from. */
export async function ValidateUsePaleInMerchandise(
  check: PaleCheck,
  use: PaleUse,
  ask: Ask,
  remove: (erp: ErpSteps, reserva: ReservaEliminar) => Promise<unknown> = RemoveReservationPale,
): Promise<{ origen?: LineaPedidoVenta } | undefined> {
  const estado = await GETInfoPickingUL(check, t('commercialization.info.validatingPallet'))
  if (!estado) return

  const origen = estado.inOtherPedido
  if (!origen) {
    const mayBeInPedido = use === 'reservation' || (use === 'transfer' && keepsReservas())
    if (!estado.isInPedido || mayBeInPedido) return {}
    return refuse(t('commercialization.picking.palletizing.info.reservationInSameOrder'))
  }

  const isWanted = await ask(
    t('commercialization.picking.palletizing.info.reservationInOtherOrderConfirm.title'),
    t('commercialization.picking.palletizing.info.reservationInOtherOrderConfirm.text', pedidoParams(origen)),
  )
  if (!isWanted) return
  if (keepsReservas() || mayReplan() || (await remove(check.erp, reservaToRemove(use, check.pale, estado))))
    return { origen }
}
