import { findRecord, sameContent } from '@tillora/common/entidad'
import type { Respuesta } from '@tillora/common/respuesta'
import type { MovimientoArticRetornables, Retornable } from '@tillora/common/sales/retornables'
import { useSettingRef } from '@tillora/settings'
import dayjs from 'dayjs'
import { ref, type Ref } from 'vue'
import {
  newEntry,
  openWrites,
  reasonOf,
  toastConnectionFailed,
  type ErpSteps,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { TipoEstadoPedidoArticuloRetornableLinea as Estado } from '@/js/enums/warehouse'
import { t, withColon } from '@/js/i18n'
import { callMovimientosRetornables } from '@/js/services/returnables/lookups'
import {
  callCreateReturnableItemMovementFromOrder,
  callDeleteReturnableMovement,
  callPrintReturnableItemMovement,
  callSaveReturnableItemMovement,
  type SavedMovimiento,
} from '@/js/services/returnables/movements'
import { callPrintReturnableItemOrder } from '@/js/services/returnables/orders'
import { formatDate, formatDateToISO } from '@/js/utils/date'
import { cuentaOf, getAccountLabel, isReturnableOrder } from '../retornable'
import { idCentro } from '../retornableLookups'
import { cantidadesIn, cantidadOf, formOf, lineasOf, movedIn } from './lineasRetornables'
import { mergedTransporte, type Transporte } from './transporte'
import type { FirmasRetornable, Pictures } from './useFirmasRetornable'
import type { HeldRetornable } from './useRetornable'

const REST_MS = 6000

interface Page {
  transporte: Ref<Transporte>
  firmas: FirmasRetornable
  /** Kept when the sheet closes. Undefined when it was cancelled. */
  askForFirmas: (pictures: Pictures) => Promise<Pictures | undefined> | undefined
  ask: (title: string, text: string) => Promise<boolean> | undefined
}

interface Sent {
  entry: string
  record: Retornable
  /** What it moves, and when. */
  moved: string
  salida: Date
  /** As `contentNow` gave it. */
  content: unknown
}

function summaryOf(record: Retornable) {
  const goods = lineasOf(record)
    .filter(cantidadOf)
    .map(linea => `${cantidadOf(linea)} ${linea.Articulo?.Codigo}`)
  return `${withColon(getAccountLabel(record))} ${goods.join(', ')}`
}

/** Storing, deleting and printing, and the way back to the list. */
export function useRetornableCommit(held: HeldRetornable, { transporte, firmas, askForFirmas, ask }: Page) {
  const { erp, subject, record, fromErp, hasChange, isOrder, isNewMovement, goBack } = held
  const showSignature = useSettingRef('Retornables.MostrarFirma')
  /** The page stays for the signatures, but must not make a second movement. */
  const isStored = ref(false)
  const transporteBefore = transporte.value
  /** Of the movement that is entered here. An order's line tells what is served in all: the same total is the same. */
  let ownEntry = newEntry()
  const entryOf = (shown: Retornable) => (isOrder ? summaryOf(shown) : ownEntry)
  /** The ERP has it, and it is still to be found and signed. */
  let unsigned: Sent | undefined

  /** An order's delivery is no other one for its times. */
  const contentNow = () => ({
    lineas: lineasOf(record.value).map(linea => formOf(linea, null)),
    transporte: !isOrder && transporte.value,
  })

  function movimientoOf(stored: MovimientoArticRetornables): MovimientoArticRetornables {
    const { matricula, conductor, acreedor, salida, llegada } = mergedTransporte(
      stored,
      transporteBefore,
      transporte.value,
    )
    return {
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
  }

  function store(stored: Retornable) {
    const { salida, llegada } = transporte.value
    return isReturnableOrder(stored)
      ? callCreateReturnableItemMovementFromOrder(stored.Lineas ?? [], llegada, salida)
      : callSaveReturnableItemMovement(movimientoOf(stored))
  }

  function objectionTo(stored: Retornable) {
    if (!stored.Lineas?.length) return t('returnables.commit.needsLines')
    const isServed =
      isReturnableOrder(stored) &&
      stored.Lineas.every(({ EstadoLinea }) => EstadoLinea === Estado.TotalmenteServida)
    return isServed && t('returnables.commit.allServed')
  }

  /** An order's delivery is what is served in all, less what was served before; a movement is stored whole. */
  async function readNow(steps: ErpSteps, stored: Retornable) {
    const shown = fromErp.value
    if (isNewMovement || !shown) return stored
    const judged = lineasOf(shown).filter(
      linea => isOrder || held.edited.has(linea.Id) || !findRecord(lineasOf(stored), linea),
    )
    const now = await steps.onNow({
      read: () => steps.read(held.fetchStored, { preloader: t('returnables.commit.creating') }),
      shown,
      judgedBy: cantidadesIn(judged),
    })
    return now && (isOrder ? stored : held.withLocalWork(now))
  }

  /** Only the reply tells the number of what it has stored: without one, it is the last that moves the same. */
  async function findStored({ read }: ErpSteps, { record: sent, moved, salida }: Sent) {
    const day = formatDate(isOrder ? new Date() : sent.Fecha, 'DD/MM/YYYY')
    const found = await read(() => callMovimientosRetornables(day, '', null, idCentro()), {
      preloader: t('returnables.loading'),
    })
    const isSent = (movimiento: MovimientoArticRetornables) =>
      cuentaOf(movimiento)?.Id === cuentaOf(sent)?.Id &&
      movedIn(movimiento) === moved &&
      dayjs(movimiento.FechaSalida).isSame(salida, 'minute')
    return Math.max(0, ...(found ?? []).filter(isSent).map(({ Id }) => Id))
  }

  async function sign(steps: ErpSteps) {
    const drawn = await steps.ask(async () => askForFirmas(firmas.toSign()))
    if (drawn) firmas.take(drawn)
    return !!drawn
  }

  /** The signers may have left by the next visit: what they signed comes back on the pads until the ERP has it. */
  async function saveFirmas(steps: ErpSteps, idMovimiento: number) {
    while (!(await firmas.save(steps, idMovimiento)) && firmas.toSend.value.length && !held.isLeft())
      if (!(await sign(steps))) return
  }

  /** What has been changed since the ERP was sent this stays, for the next save of the same movement. */
  async function takeStored(steps: ErpSteps, sent: Sent, reply?: SavedMovimiento) {
    unsigned = undefined
    if (!isOrder && sent.entry !== ownEntry) return
    const isAll = sameContent(contentNow(), sent.content)
    isStored.value = isAll
    if (isAll && !reply && !showSignature.value && !firmas.isSigned()) return goBack()
    const id =
      (typeof reply?.Tag === 'object' ? reply.Tag?.Id : reply?.Tag) || (await findStored(steps, sent))
    if (!id) BkNotification.Failure(t('returnables.commit.notFound'), REST_MS)
    else {
      if (isAll && showSignature.value && !firmas.isSigned()) await sign(steps)
      if (isAll || firmas.isSigned()) await saveFirmas(steps, id)
    }
    if (isAll) return goBack()
    if (isOrder) fromErp.value = sent.record
    else if (id) record.value = { ...record.value, Id: id } as Retornable
    else return void (unsigned = sent)
    ownEntry = newEntry()
    BkNotification.Toast(t('returnables.commit.rest'), REST_MS)
  }

  /** For one whose reply was lost: the operator says that it is there. */
  const takeUnsigned = (sent: Sent) =>
    erp.operation(steps => takeStored(steps, sent), {
      what: t('returnables.commit.withSignatures', { what: summaryOf(sent.record) }),
    })

  async function handleCheck() {
    const shown = record.value
    if (!shown || isStored.value) return
    if (unsigned) return takeUnsigned(unsigned)
    const objection = objectionTo(shown)
    if (objection) return BkNotification.Failure(objection)
    const what = summaryOf(shown)
    const sent: Sent = {
      entry: entryOf(shown),
      record: shown,
      moved: movedIn(shown, fromErp.value),
      salida: transporte.value.salida,
      content: contentNow(),
    }

    const reply = await erp.operation(
      async (steps, sent) => {
        if (unsigned) await takeStored(steps, unsigned)
        if (!(await firmas.areKnown(steps))) return
        const stored = await readNow(steps, shown)
        if (!stored) return
        const reply = await steps.writeAction(() => store(stored), {
          what,
          preloader: t('returnables.commit.creating'),
          onRefused: ({ Mensaje }) =>
            BkNotification.Failure(
              [t('returnables.commit.refused'), Mensaje].filter(Boolean).join('. '),
              4000,
            ),
          tellFailure: toastConnectionFailed,
        })
        if (reply) await takeStored(steps, sent, reply)
        return reply
      },
      {
        reload: () => {}, // What was entered stays; the next try asks first.
        counts: {
          as: 'retornable',
          what: showSignature.value ? t('returnables.commit.withSignatures', { what }) : what,
          sent,
          entries: [sent.entry],
          onDone(sent, reply) {
            if (!reply) unsigned = sent
          },
        },
      },
    )
    if (reply) BkNotification.Toast((!isOrder && reply.Mensaje) || t('returnables.commit.created'))
    else if (unsigned) await takeUnsigned(unsigned)
  }

  /** Otherwise the changes are dropped without a question. */
  async function back() {
    const isWaiting = hasChange.value && openWrites('retornable', subject).length > 0
    if (isWaiting && !(await ask(t('returnables.waiting.title'), t('returnables.waiting.text')))) return
    const isUnsent = !isWaiting && !isStored.value && firmas.isSigned()
    if (isUnsent && !(await ask(t('returnables.signature.leave'), t('returnables.signature.leaveText'))))
      return
    await goBack()
  }

  const askToDelete = async () =>
    ask(t('production.informativeMessages.confirm').toUpperCase(), t('returnables.delete.question'))

  async function deleteMovement() {
    const id = record.value?.Id
    if (!id) return
    const tellRefused = (refusal?: Pick<Respuesta, 'Mensaje'>) =>
      BkNotification.Failure([t('returnables.delete.refused'), refusal?.Mensaje].filter(Boolean).join('. '))
    const isDeleted = await erp.operation(
      async steps => {
        if (!(await steps.ask(askToDelete))) return
        const outcome = await steps.write(() => callDeleteReturnableMovement(id), {
          onRefused: tellRefused,
          async look() {
            const now = await steps.read(held.fetchStored, { background: true })
            return now === undefined ? undefined : !now
          },
        })
        if (outcome && !outcome.reply) tellRefused()
        return !!outcome?.reply
      },
      { what: `${t('returnables.options.delete')} ${id}` },
    )
    if (!isDeleted) return
    BkNotification.Toast(t('returnables.delete.done'))
    await goBack()
  }

  async function handlePrint() {
    const id = record.value?.Id
    if (!id) return
    await erp.print(() => (isOrder ? callPrintReturnableItemOrder : callPrintReturnableItemMovement)(id), {
      what: [t('common.print'), t(isOrder ? 'returnables.order' : 'returnables.movement'), id].join(' '),
      preloader: t('returnables.print.printing'),
      isPlain: true,
      onRefused: refusal =>
        BkNotification.Failure(
          [
            t(isOrder ? 'returnables.print.orderRefused' : 'returnables.print.movementRefused'),
            reasonOf(refusal),
          ].join('. '),
        ),
      tellFailure: () => BkNotification.Failure(t('returnables.print.failed')),
    })
  }

  return { isStored, back, handleCheck, deleteMovement, handlePrint }
}
