import type { Retornable } from '@tillora/common/sales/retornables'
import { useSettingRef } from '@tillora/settings'
import { ref, type Ref } from 'vue'
import type { ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { TipoEstadoPedidoArticuloRetornableLinea as Estado } from '@/js/enums/warehouse'
import { t } from '@/js/i18n'
import {
  callCreateReturnableItemMovementFromOrder,
  callDeleteReturnableMovement,
  callPrintReturnableItemMovement,
  callSaveReturnableItemMovement,
} from '@/js/services/returnables/movements'
import { callPrintReturnableItemOrder } from '@/js/services/returnables/orders'
import { formatDateToISO } from '@/js/utils/date'
import { cuentaOf, getAccountLabel, isReturnableOrder, subjectOf } from '../retornable'
import { cantidadOf, lineasOf } from './lineasRetornables'
import type { Transporte } from './transporte'
import type { FirmasRetornable, Pictures } from './useFirmasRetornable'
import type { HeldRetornable } from './useRetornable'

interface Page {
  transporte: Ref<Transporte>
  firmas: FirmasRetornable
  /** Kept when the sheet closes: whether confirmed. */
  askForFirmas: (pictures: Pictures) => Promise<boolean> | undefined
  ask: (title: string, text: string) => Promise<boolean> | undefined
}

const summaryOf = (record: Retornable) =>
  [
    getAccountLabel(record),
    lineasOf(record)
      .map(linea => `${cantidadOf(linea)} ${linea.Articulo?.Codigo}`)
      .join(', '),
  ].join(': ')

/** Storing, deleting and printing. */
export function useRetornableCommit(held: HeldRetornable, { transporte, firmas, askForFirmas, ask }: Page) {
  const { erp, record, goBack } = held
  const showSignature = useSettingRef('Retornables.MostrarFirma')
  /** The page stays for the signatures, but must not make a second movement. */
  const isStored = ref(false)
  let wasSent = false

  function store(stored: Retornable) {
    wasSent = true
    const { matricula, conductor, acreedor, salida, llegada } = transporte.value
    if (isReturnableOrder(stored))
      return callCreateReturnableItemMovementFromOrder(stored.Lineas ?? [], llegada, salida)
    return callSaveReturnableItemMovement({
      ...stored,
      ...(firmas.toSend.value.length > 0 && { Imagenes: firmas.toSend.value }),
      Acreedor: acreedor ?? stored.Acreedor,
      Matricula: matricula ?? '.',
      Fecha: formatDateToISO(stored.Fecha),
      CuentaInventarioRetornableRelacionada: stored.CuentaInvenRetornable,
      FechaSalida: formatDateToISO(salida),
      FechaLlegada: formatDateToISO(llegada),
      NombreConductor: conductor,
    })
  }

  function objectionTo(stored: Retornable) {
    if (!stored.Lineas?.length) return t('returnables.commit.needsLines')
    const isServed =
      isReturnableOrder(stored) &&
      stored.Lineas.every(({ EstadoLinea }) => EstadoLinea === Estado.TotalmenteServida)
    return isServed && t('returnables.commit.allServed')
  }

  /** The signers may have left by the next visit: what they signed comes back on the pads until the ERP has it. */
  async function saveFirmas(steps: ErpSteps, idMovimiento: number) {
    while (!(await firmas.save(steps, idMovimiento)) && firmas.toSend.value.length && !held.isLeft())
      if (!(await askForFirmas(firmas.toSign()))) return
  }

  const handleCheck = () =>
    erp.operation(async steps => {
      const stored = record.value
      if (!stored || isStored.value) return
      const objection = objectionTo(stored)
      if (objection) return BkNotification.Failure(objection)
      if (!(await firmas.areKnown())) return

      const summary = summaryOf(stored)
      const reply = await steps.writeAction(() => store(stored), {
        preloader: t('returnables.commit.creating'),
        onRefused: ({ Mensaje }) =>
          BkNotification.Failure([t('returnables.commit.refused'), Mensaje].filter(Boolean).join('. '), 4000),
        tellFailure: () => BkNotification.Failure(t('returnables.commit.failed')),
        reload: () => {}, // What was entered stays; the next try asks first.
        askBeforeRepeat: {
          key: `${subjectOf(stored)}:${cuentaOf(stored)?.CodigoCuenta}`,
          what: summary,
          sent: summary,
          // The question may be about an earlier visit's movement: this one has then still to be stored.
          onAlreadyDone: earlier => (wasSent || earlier === summary) && goBack(),
        },
      })
      if (!reply) return
      isStored.value = true
      BkNotification.Toast((!held.isOrder && reply.Mensaje) || t('returnables.commit.created'))

      if (showSignature.value && !firmas.isCaptured() && !held.isLeft()) await askForFirmas(firmas.toSign())
      const idNewMovement = typeof reply.Tag === 'object' ? reply.Tag?.Id : reply.Tag
      if (idNewMovement) await saveFirmas(steps, idNewMovement)
      await goBack()
    })

  const deleteMovement = () =>
    erp.operation(async steps => {
      const id = record.value?.Id
      if (
        !id ||
        !(await ask(
          t('production.informativeMessages.confirm').toUpperCase(),
          t('returnables.delete.question'),
        ))
      )
        return
      const tellRefused = () => BkNotification.Failure(t('returnables.delete.refused'))
      const outcome = await steps.write(() => callDeleteReturnableMovement(id), { onRefused: tellRefused })
      if (!outcome) return
      if (!outcome.reply) return tellRefused()
      BkNotification.Toast(t('returnables.delete.done'))
      await goBack()
    })

  async function handlePrint() {
    const id = record.value?.Id
    if (!id) return
    await erp.write(
      () => (held.isOrder ? callPrintReturnableItemOrder : callPrintReturnableItemMovement)(id),
      {
        preloader: t('returnables.print.printing'),
        onRefused: () =>
          BkNotification.Failure(
            t(held.isOrder ? 'returnables.print.orderRefused' : 'returnables.print.movementRefused'),
          ),
        tellFailure: () => BkNotification.Failure(t('returnables.print.failed')),
        reload: () => {},
      },
    )
  }

  return { isStored, handleCheck, deleteMovement, handlePrint }
}
