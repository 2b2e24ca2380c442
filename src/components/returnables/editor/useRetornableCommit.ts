import { findRecord } from '@tillora/common/entidad'
import type { Fecha } from '@tillora/common/respuesta'
import type {
  LineaRetornable,
  MovimientoArticRetornables,
  Retornable,
} from '@tillora/common/sales/retornables'
import { useSettingRef } from '@tillora/settings'
import { ref, type Ref } from 'vue'
import { openWrites, toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { TipoEstadoPedidoArticuloRetornableLinea as Estado } from '@/js/enums/warehouse'
import { t, withColon } from '@/js/i18n'
import { callPedidosRetornables } from '@/js/services/returnables/lookups'
import {
  callCreateReturnableItemMovementFromOrder,
  callDeleteReturnableMovement,
  callPrintReturnableItemMovement,
  callSaveReturnableItemMovement,
  type SavedMovimiento,
} from '@/js/services/returnables/movements'
import { callPrintReturnableItemOrder } from '@/js/services/returnables/orders'
import { formatDate, formatDateToISO } from '@/js/utils/date'
import { getAccountLabel, isReturnableOrder } from '../retornable'
import { idCentro } from '../retornableLookups'
import { cantidadOf, lineasOf, linesSince } from './lineasRetornables'
import type { Transporte } from './transporte'
import type { FirmasRetornable, Pictures } from './useFirmasRetornable'
import type { HeldRetornable } from './useRetornable'

const REST_MS = 6000

interface Page {
  transporte: Ref<Transporte>
  firmas: FirmasRetornable
  /** Kept when the sheet closes: whether confirmed. */
  askForFirmas: (pictures: Pictures) => Promise<boolean> | undefined
  ask: (title: string, text: string) => Promise<boolean> | undefined
}

interface Sent {
  record: Retornable
  salida: Fecha
  llegada: Fecha
}

const asNew = (linea: LineaRetornable) => ({ ...linea, Id: 0 })

function summaryOf(record: Retornable) {
  const goods = lineasOf(record)
    .filter(cantidadOf)
    .map(linea => `${cantidadOf(linea)} ${linea.Articulo?.Codigo}`)
  return `${withColon(getAccountLabel(record))} ${goods.join(', ')}`
}

const store = ({ record, salida, llegada }: Sent) =>
  isReturnableOrder(record)
    ? callCreateReturnableItemMovementFromOrder(record.Lineas ?? [], llegada, salida)
    : callSaveReturnableItemMovement(record)

/** Storing, deleting and printing, and the way back to the list. */
export function useRetornableCommit(held: HeldRetornable, { transporte, firmas, askForFirmas, ask }: Page) {
  const { erp, subject, record, hasChange, isOrder, goBack } = held
  const showSignature = useSettingRef('Retornables.MostrarFirma')
  /** The page stays for the signatures, but must not make a second movement. */
  const isStored = ref(false)
  let sentTransporte: Transporte | undefined
  /** The order as it was opened, until something of it has been served from here. */
  let opened = isOrder ? held.mainData : undefined

  function sentOf(stored: Retornable): Sent {
    const { matricula, conductor, acreedor, salida, llegada } = transporte.value
    if (isReturnableOrder(stored)) return { record: stored, salida, llegada }
    const movimiento: MovimientoArticRetornables = {
      ...stored,
      ...(firmas.toSend.value.length > 0 && { Imagenes: firmas.toSend.value }),
      Acreedor: acreedor ?? stored.Acreedor,
      Matricula: matricula ?? '.',
      Fecha: formatDateToISO(stored.Fecha),
      CuentaInventarioRetornableRelacionada: stored.CuentaInvenRetornable,
      FechaSalida: formatDateToISO(salida),
      FechaLlegada: formatDateToISO(llegada),
      NombreConductor: conductor,
    }
    return { record: movimiento, salida, llegada }
  }

  function objectionTo(stored: Retornable) {
    if (!stored.Lineas?.length) return t('returnables.commit.needsLines')
    const isServed =
      isReturnableOrder(stored) &&
      stored.Lineas.every(({ EstadoLinea }) => EstadoLinea === Estado.TotalmenteServida)
    return isServed && t('returnables.commit.allServed')
  }

  /** The ERP is sent what is served in all, and takes what another tablet has served since for a part of that. */
  async function isAsOpened({ read }: ErpSteps) {
    if (!opened || openWrites('retornable', subject).length) return true
    const day = formatDate(opened.Fecha, 'DD/MM/YYYY')
    const pedidos = await read(() => callPedidosRetornables(day, '', null, idCentro()), {
      preloader: t('returnables.commit.creating'),
      tellFailure: toastConnectionFailed,
    })
    if (!pedidos) return false
    const now = lineasOf(findRecord(pedidos, opened) ?? opened)
    const isSame = lineasOf(opened).every(linea => {
      const found = findRecord(now, linea)
      return !!found && cantidadOf(found) === cantidadOf(linea)
    })
    if (!isSame) BkNotification.Failure(t('returnables.commit.changed'), REST_MS)
    return isSame
  }

  /** The signers may have left by the next visit: what they signed comes back on the pads until the ERP has it. */
  async function saveFirmas(idMovimiento: number) {
    while (!(await firmas.save(idMovimiento)) && firmas.toSend.value.length && !held.isLeft())
      if (!(await askForFirmas(firmas.toSign()))) return
  }

  /** What has been entered since the ERP was sent this stays, for a movement of its own. */
  async function takeStored(sent: Sent, reply?: Pick<SavedMovimiento, 'Mensaje' | 'Tag'>) {
    opened = undefined
    const since = linesSince(record.value, sent.record)
    const isAll = !since.length && (sentTransporte ?? transporte.value) === transporte.value
    isStored.value = isAll
    if (reply) BkNotification.Toast((!isOrder && reply.Mensaje) || t('returnables.commit.created'))

    if (isAll && reply && showSignature.value && !firmas.isCaptured() && !held.isLeft())
      await askForFirmas(firmas.toSign())
    const idNewMovement = typeof reply?.Tag === 'object' ? reply.Tag?.Id : reply?.Tag
    if (idNewMovement) await saveFirmas(idNewMovement)
    if (isAll || held.isLeft()) return goBack()

    if (idNewMovement) firmas.clear()
    // An order's lines say what has been served in all, and so may go once more.
    if (!isOrder) record.value = { ...record.value, Id: 0, Lineas: since.map(asNew) } as Retornable
    BkNotification.Toast(t('returnables.commit.rest'), REST_MS)
  }

  const handleCheck = () =>
    erp.operation(async steps => {
      const stored = record.value
      if (!stored || isStored.value) return
      const objection = objectionTo(stored)
      if (objection) return BkNotification.Failure(objection)
      if (!(await firmas.areKnown()) || !(await isAsOpened(steps))) return

      function send(sent: Sent) {
        sentTransporte = transporte.value
        return store(sent)
      }
      await steps.writeAction(send, {
        preloader: t('returnables.commit.creating'),
        onRefused: ({ Mensaje }) =>
          BkNotification.Failure([t('returnables.commit.refused'), Mensaje].filter(Boolean).join('. '), 4000),
        tellFailure: toastConnectionFailed,
        reload: () => {}, // What was entered stays; the next try asks first.
        counts: { as: 'retornable', what: summaryOf(stored), sent: sentOf(stored), onDone: takeStored },
      })
    })

  /** Otherwise the changes are dropped without a question. */
  async function back() {
    const isWaiting = hasChange.value && openWrites('retornable', subject).length > 0
    if (isWaiting && !(await ask(t('returnables.waiting.title'), t('returnables.waiting.text')))) return
    await goBack()
  }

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
      const outcome = await steps.write(() => callDeleteReturnableMovement(id), {
        onRefused: tellRefused,
        reload: goBack,
      })
      if (!outcome) return
      if (!outcome.reply) return tellRefused()
      BkNotification.Toast(t('returnables.delete.done'))
      await goBack()
    })

  async function handlePrint() {
    const id = record.value?.Id
    if (!id) return
    await erp.write(() => (isOrder ? callPrintReturnableItemOrder : callPrintReturnableItemMovement)(id), {
      preloader: t('returnables.print.printing'),
      onRefused: () =>
        BkNotification.Failure(
          t(isOrder ? 'returnables.print.orderRefused' : 'returnables.print.movementRefused'),
        ),
      tellFailure: () => BkNotification.Failure(t('returnables.print.failed')),
      reload: () => {},
    })
  }

  return { isStored, back, handleCheck, deleteMovement, handlePrint }
}
