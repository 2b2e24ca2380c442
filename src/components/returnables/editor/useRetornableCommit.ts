import { sameContent } from '@tillora/common/entidad'
import { TipoEstadoPedidoArticuloRetornableLinea as Estado } from '@tillora/common/enumsRetornables'
import type { MovimientoArticRetornables, Retornable } from '@tillora/common/sales/retornables'
import { useSettingRef } from '@tillora/settings'
import dayjs from 'dayjs'
import { computed, shallowRef, type Ref } from 'vue'
import { confirmLeaving } from '@/composables/confirmLeaving'
import { newEntry, unansweredWrites, toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { callMovimientosRetornables } from '@/js/services/returnables/lookups'
import {
  callCreateReturnableItemMovementFromOrder,
  callSaveReturnableItemMovement,
  type SavedMovimiento,
} from '@/js/services/returnables/movements'
import { formatDateToISO, isSameDay } from '@/js/utils/date'
import { allOf, cuentaOf, getAccountLabel, isReturnableOrder } from '../retornable'
import { askedBy } from '../retornableLookups'
import { cantidadOf, formOf, judgedIn, lineasOf, movedIn } from './lineasRetornables'
import { mergedTransporte, NO_MATRICULA, type Transporte } from './transporte'
import type { FirmasRetornable, Pictures } from './useFirmasRetornable'
import type { HeldRetornable } from './useRetornable'

const REST_MS = 6000

interface Page {
  transporte: Ref<Transporte>
  firmas: FirmasRetornable
  /** Gives what is on the pads once their sheet closes, or undefined when that was cancelled. */
  askForFirmas: (pictures: Pictures) => Promise<Pictures | undefined> | undefined
}

interface Sent {
  entry: string
  /** Missing in what earlier versions have stored. */
  what?: string
  record: Retornable
  /** What it moves, and when. */
  moved: string
  salida: Date
  /** As `contentNow` gave it. */
  content: unknown
}

/** How far what is entered on this page has come. */
type Stage =
  | { is: 'entered'; entry: string }
  /** The ERP has it, and it is still to be found there and signed. */
  | { is: 'unsigned'; sent: Sent }
  /** The page stays for the signatures, but must not make a second movement. */
  | { is: 'stored' }

/** What a movement takes. An order's next delivery may be as large: the total behind it tells them apart. */
function summaryOf(record: Retornable, servedBefore: HeldRetornable['servedBefore'] = () => 0) {
  const lineas = lineasOf(record).filter(cantidadOf)
  const changed = lineas.filter(linea => cantidadOf(linea) !== servedBefore(linea))
  const goods = (changed.length ? changed : lineas).map(linea => {
    const [total, before] = [cantidadOf(linea), servedBefore(linea)]
    const taken = `${total - before} ${linea.Articulo?.Codigo}`
    return before ? `${taken} (${withColon(t('returnables.line.servedUnits'))} ${total})` : taken
  })
  return `${withColon(getAccountLabel(record))} ${goods.join(', ')}`
}

/** Storing with signatures, and the way back to the list. */
export function useRetornableCommit(held: HeldRetornable, { transporte, firmas, askForFirmas }: Page) {
  const { erp, subject, record, fromErp, hasChange, isOrder, goBack } = held
  const showSignature = useSettingRef('Retornables.MostrarFirma')
  const stage = shallowRef<Stage>({ is: 'entered', entry: newEntry() })
  const isStored = computed(() => stage.value.is === 'stored')
  const transporteBefore = transporte.value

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
      Matricula: matricula ?? NO_MATRICULA,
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
    if (!shown) return stored
    const now = await steps.onNow({
      read: () => steps.read(held.fetchStored, { preloader: t('returnables.commit.creating') }),
      shown,
      judgedBy: judgedIn(lineasOf(shown), lineasOf(stored), held.edited),
    })
    return now && held.withLocalWork(now, shown, stored)
  }

  /** Only the reply tells the number of what it has stored: without one, it is the last that moves the same. */
  async function numberOf(
    { read }: ErpSteps,
    { record: sent, moved, salida }: Sent,
    reply?: SavedMovimiento,
  ) {
    const told = typeof reply?.Tag === 'object' ? reply.Tag?.Id : reply?.Tag
    if (told) return told
    const day = isOrder ? new Date() : dayjs(sent.Fecha).toDate()
    const days = isSameDay(day, salida) ? [day] : [day, salida] // The ERP may list it under either.
    const call = async () =>
      (await Promise.all(days.map(day => callMovimientosRetornables(...askedBy(allOf(day)))))).flat()
    const found = await read(call, { preloader: t('returnables.loading') })
    const isSent = (movimiento: MovimientoArticRetornables) =>
      cuentaOf(movimiento)?.Id === cuentaOf(sent)?.Id &&
      movedIn(movimiento) === moved &&
      dayjs(movimiento.FechaSalida).isSame(salida, 'minute')
    const ids = (found ?? []).filter(isSent).map(({ Id }) => Id)
    if (!ids.length) BkNotification.Failure(t('returnables.commit.notFound'), REST_MS)
    return Math.max(0, ...ids)
  }

  /** Undefined when nobody was there to sign, or not to. */
  async function sign(steps: ErpSteps) {
    const isConfirmed = await steps.ask(async () => {
      const drawn = await askForFirmas(firmas.toSign())
      if (drawn) firmas.take(drawn)
      return !!drawn
    })
    return held.isLeft() ? undefined : isConfirmed
  }

  /** The signers may have left by the next visit: what they signed comes back on the pads until the ERP has it. */
  async function saveFirmas(steps: ErpSteps, idMovimiento: number) {
    while (!(await firmas.save(steps, idMovimiento)) && firmas.toSend.value.length && !held.isLeft())
      if (!(await sign(steps))) return
  }

  /** The ERP has all that the page shows. */
  async function finish(steps: ErpSteps, sent: Sent, reply?: SavedMovimiento) {
    stage.value = { is: 'stored' }
    const needsNumber = reply || showSignature.value || firmas.isSigned()
    const id = needsNumber && (await numberOf(steps, sent, reply))
    const isAsked = id && showSignature.value && !firmas.isSigned()
    const isUnattended = isAsked && (await sign(steps)) === undefined
    // Saving none would tell them as recorded.
    if (id && (!isUnattended || firmas.toSend.value.length)) await saveFirmas(steps, id)
    return goBack()
  }

  /** What has been changed since the ERP was sent this stays, for the next save of the same movement. */
  async function keepRest(steps: ErpSteps, sent: Sent, reply?: SavedMovimiento) {
    const id = await numberOf(steps, sent, reply)
    if (id && firmas.toSend.value.length) await saveFirmas(steps, id)
    if (!id && !isOrder) return void (stage.value = { is: 'unsigned', sent })
    fromErp.value = isOrder ? sent.record : undefined
    if (!isOrder) record.value = { ...record.value, Id: id } as Retornable
    stage.value = { is: 'entered', entry: newEntry() }
    BkNotification.Toast(t('returnables.commit.rest'), REST_MS)
  }

  const takeStored = (steps: ErpSteps, sent: Sent, reply?: SavedMovimiento) =>
    sameContent(contentNow(), sent.content) ? finish(steps, sent, reply) : keepRest(steps, sent, reply)

  /** The reply was lost, and the operator says that the ERP has it. */
  const takeUnsigned = (sent: Sent) =>
    erp.operation(steps => takeStored(steps, sent), {
      what: t('returnables.commit.withSignatures', { what: sent.what ?? summaryOf(sent.record) }),
    })

  async function handleCheck() {
    const shown = record.value
    const before = stage.value
    if (!shown || before.is === 'stored') return
    if (before.is === 'unsigned') return takeUnsigned(before.sent)
    const objection = objectionTo(shown)
    if (objection) return BkNotification.Failure(objection)
    const what = summaryOf(shown, held.servedBefore)
    // An order's line tells what is served in all: the same total is the same.
    const entry = isOrder ? summaryOf(shown) : before.entry
    const sent: Sent = {
      entry,
      what,
      record: shown,
      moved: movedIn(shown, fromErp.value),
      salida: transporte.value.salida,
      content: contentNow(),
    }

    let isAwaited = true
    const { released, ended } = erp.begin(
      async (steps, sent) => {
        if (stage.value.is === 'unsigned') await takeStored(steps, stage.value.sent)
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
        if (!reply) return
        // Before the signing, which may take a while.
        if (isAwaited) BkNotification.Toast((!isOrder && reply.Mensaje) || t('returnables.commit.created'))
        await takeStored(steps, sent, reply)
        return reply
      },
      {
        reload: () => {}, // What was entered stays; the next try asks first.
        counts: {
          as: 'retornable',
          what: showSignature.value ? t('returnables.commit.withSignatures', { what }) : what,
          sent,
          entries: [entry, before.entry], // What is entered on top on this page contains the earlier one.
          onDone(sent, reply) {
            // A movement that was entered on an earlier page is not this one.
            if (!reply && (isOrder || sent.entry === entry)) stage.value = { is: 'unsigned', sent }
          },
        },
      },
    )
    void released.then(() => (isAwaited = false))
    const outcome = await Promise.race([released, ended])
    if (!outcome?.result && stage.value.is === 'unsigned') await takeUnsigned(stage.value.sent)
  }

  /** Other changes are dropped without a question. */
  async function back() {
    const isSent = hasChange.value && unansweredWrites('retornable', subject).length > 0
    const isLost = isSent || (!isStored.value && firmas.isSigned())
    const loss = {
      title: t('returnables.signature.leave'),
      text: t('returnables.signature.leaveText'),
      onSheet: true,
    }
    if (!isLost || (await confirmLeaving(isSent, loss))) await goBack()
  }

  return { isStored, back, handleCheck }
}
