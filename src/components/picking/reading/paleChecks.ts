import { sameRecord } from '@tillora/common/entidad'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type {
  EstadoUnidadLogisticaPicking,
  PalePicking,
  ReservaEliminar,
} from '@tillora/common/traceability/picking'
import { cargaDe } from '@tillora/common/respuesta'
import { useParamRef } from '@tillora/params'
import { reasonOf, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callConsultarEstadoULParaUsoPicking,
  callEliminarReservaDePaleLineaPedidoParaPicking,
} from '@/js/services/traceability/picking'
import { pedidoParams } from '../pickingTexts'
import type { PaleUse } from './readPale'

/** Time enough to read which pallet. */
const NAMED_MS = 5000

export interface PaleCheck {
  /** A tap asks by its own `ask`: its page may have been left by then. */
  erp: Pick<ErpCall, 'read'> & Partial<Pick<ErpSteps, 'ask'>>
  pale: UnidadContenedora
  /** The order line that is being picked, if there is one. */
  linea?: LineaPedidoVenta
  stillWanted?: () => boolean
}

const keepsReservas = () => useParamRef('MantenerReservaPaleOrigenTraspasoMovilidad').value
const mayReplan = () => useParamRef('ReplanificarCantidadPaleTraspasadoOReprocesado').value

export const refuse = (reason: string) => void BkNotification.Failure(reason)

/** A refusal is how the ERP says that there are no reservations. */
async function GETInfoPickingUL({ erp, pale, linea, stillWanted }: PaleCheck, preloader: string | false) {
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
  const isInPedido = ({ PedidoVenta }: LineaPedidoVenta) => PedidoVenta.Id === linea?.PedidoVenta.Id
  return {
    ...estado,
    inOtherPedido: lineas.find(reserved => !isInPedido(reserved)),
    isInPedido: lineas.some(isInPedido),
  }
}

/**
 * The state of a pallet that was read earlier. Undefined, and told, when it is reserved by now for an order about which
 * nobody has been asked.
 */
export const estadoNow = (steps: ErpSteps, pale: PalePicking, linea?: LineaPedidoVenta) =>
  steps.onNow({
    what: `${t('common.pallet')} ${pale.NumeroSerie}`,
    read: () => GETInfoPickingUL({ erp: steps, pale, linea }, t('commercialization.info.validatingPallet')),
    objection: ({ inOtherPedido, Reservas }) =>
      inOtherPedido &&
      !Reservas?.some(({ LineaPedidoVenta }) =>
        sameRecord(LineaPedidoVenta?.PedidoVenta, pale.LineaPedidoVentaOrigen?.PedidoVenta),
      ) &&
      t('commercialization.picking.palletizing.info.reservationInOtherOrder', pedidoParams(inOtherPedido)),
  })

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

export async function RemoveReservationPale(
  erp: ErpSteps,
  reserva: ReservaEliminar,
  {
    NumeroSerie: pallet,
    LineaPedidoVentaOrigen: origen,
  }: Pick<PalePicking, 'NumeroSerie' | 'LineaPedidoVentaOrigen'>,
) {
  const isRemoved = await erp.writeAction(
    () => callEliminarReservaDePaleLineaPedidoParaPicking([reserva], false),
    {
      what: `${t('commercialization.common.deleteReservation')} ${pallet}`,
      preloader: t('commercialization.picking.palletizing.removeReservation.preloaderText'),
      onRefused: refusal =>
        refuse(`${t('commercialization.picking.palletizing.removeReservation.error')} ${reasonOf(refusal)}`),
    },
  )
  // The pallet stays without its reservation when the ERP refuses the movement.
  if (isRemoved && origen)
    BkNotification.Toast(
      t('commercialization.picking.palletizing.removeReservation.success', {
        pallet,
        ...pedidoParams(origen),
      }),
      NAMED_MS,
    )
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

interface Allowed {
  /** The line of another order that the pallet is taken from. */
  origen?: LineaPedidoVenta
  /** To be dropped before the pallet is used. */
  reserva?: ReservaEliminar
}

/** Undefined when the pallet must not be used. */
export async function ValidateUsePaleInMerchandise(
  check: PaleCheck,
  use: PaleUse,
): Promise<Allowed | undefined> {
  const estado = await GETInfoPickingUL(check, t('commercialization.info.validatingPallet'))
  if (!estado) return

  const { inOtherPedido: origen, isInPedido } = estado
  if (!origen) {
    const mayBeInPedido = use === 'reservation' || (use === 'transfer' && keepsReservas())
    if (!isInPedido || mayBeInPedido) return {}
    return refuse(t('commercialization.picking.palletizing.info.reservationInSameOrder'))
  }

  const { ask = question => question() } = check.erp
  const isWanted = await ask(() =>
    confirm({
      title: t('commercialization.picking.palletizing.info.reservationInOtherOrderConfirm.title'),
      text: t(
        'commercialization.picking.palletizing.info.reservationInOtherOrderConfirm.text',
        pedidoParams(origen),
      ),
      onSheet: true,
    }),
  )
  if (!isWanted) return
  const keepsReserva = keepsReservas() || mayReplan()
  return { origen, reserva: keepsReserva ? undefined : reservaToRemove(use, check.pale, estado) }
}
