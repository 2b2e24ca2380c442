import { objectEntries } from '@tillora/common/objects'
import { EstadoOrdenCarga, type OrdenCarga, type Vehiculo } from '@tillora/common/sales/expedicion'
import { computed, reactive, shallowReactive, watch } from 'vue'
import { byAlert, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { useToday } from '@/composables/useToday'
import { isUnanswered } from '@/js/common/erp/taps'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t, withColon } from '@/js/i18n'
import { useExpeditionsStore } from '@/js/stores/expeditions'
import { formatDate, isSameDay, toDate } from '@/js/utils/date'
import { formatTypedNumber } from '@/js/utils/number'
import { LIST_PATH, type ExpeditionKind } from '../expeditionKind'
import { numberOf, ordenNow, subjectOf } from '../ordenCarga'
import { readTemperaturaDeCarga } from '../temperatura'
import { areLinesSent } from './areLinesSent'
import { filledUp, linesWithout, newOrden, summaryOf } from './draft'
import { arePalesLeft, refreshPending } from './palesLeft'
import { tellReadLate } from './tellReadLate'

const isAhead = (date?: string | null): date is string => !!date && toDate(date) > new Date()

/** The transport data of an order. Saving creates the order while its `Id` is 0. */
export function useHeaderForm(handed: OrdenCarga, kind: ExpeditionKind, isNew: boolean) {
  const orden = reactive(handed)
  const { stack, isActive } = usePage()
  const reload = () => refreshPending(erp, subjectOf(orden), orden.Lineas ?? [])
  const erp: ErpCall = useErpCall({ subject: () => subjectOf(orden), reload: isNew ? reload : undefined })
  const { MuelleCarga, Transportista, Conductor, Dni, Temperatura, Matricula2, Observaciones } = orden
  const openedAt = new Date().toISOString()
  const arrivalOf = ({ FechaLlegada }: OrdenCarga) => (isAhead(FechaLlegada) ? FechaLlegada : openedAt)
  const fields = shallowReactive({
    MuelleCarga,
    Transportista,
    Conductor,
    Dni,
    Temperatura: typeof Temperatura === 'number' ? formatTypedNumber(Temperatura, 3) : (Temperatura ?? ''),
    Matricula2,
    Observaciones,
    FechaLlegada: (isNew && orden.FechaLlegada) || arrivalOf(orden),
  })
  const plate = shallowReactive({ vehiculo: null as Vehiculo | null, typed: orden.Matricula ?? '' })
  const entered = computed(() => ({
    ...fields,
    Matricula: plate.vehiculo?.Matricula ?? (plate.typed.trim() || null),
  }))
  const opened = entered.value

  const store = useExpeditionsStore()
  const today = useToday()
  /** The day to which saving puts the order, where the list shows another one. */
  const newDay = computed(() => {
    const { dateFilterExpedition: listed } = store
    const isSaidThere = !listed || isSameDay(listed, today.value) || (!isNew && isAhead(handed.FechaSalida))
    return isSaidThere ? undefined : `${t('common.departure')} ${formatDate(today.value, 'DD/MM')}`
  })
  const showToday = () => (store.dateFilterExpedition = null)

  const changedFields = () =>
    objectEntries(entered.value).flatMap(([field, value]) => (value === opened[field] ? [] : field))
  /** The way back leads to the lines, and then here again. */
  if (isNew) watch(entered, data => Object.assign(orden, data))

  /** The pages that have built a new order go, so that no way back leads to a second one. */
  const openDocument = (saved: OrdenCarga) =>
    isActive.value &&
    stack.returnTo(
      kind.paths.document,
      { expeditionDocument: saved, reload: true },
      isNew ? kind.paths.lines : undefined,
    )

  /** Lines that have been taken since then stay. Without the ERP's reply the user looks for the order in the list. */
  async function finishNew(sent: OrdenCarga, saved?: OrdenCarga) {
    showToday()
    tellReadLate(orden.Lineas ?? [], sent.Lineas ?? [])
    orden.Lineas = linesWithout(orden.Lineas ?? [], sent.Lineas ?? [])
    if (orden.Lineas.length)
      return BkNotification.Toast(t('commercialization.info.linesLeftForNextOrder'), 6000)
    Object.assign(orden, newOrden())
    if (saved) await openDocument(saved)
    else if (isActive.value) await stack.returnTo(LIST_PATH, { reload: true })
  }

  const options = {
    onRefused: byAlert(kind.text('commercialization.info.loadingOrderNotCreated')).onRefused,
    tellFailure: byAlert().tellFailure, // It may have been saved.
    preloader: kind.text('commercialization.info.savingLoadingOrder'),
  }

  const datesOf = (arrival: string, departure?: string | null) => ({
    EstadoOrdenCarga: EstadoOrdenCarga.Pendiente,
    FechaLlegada: toDate(arrival).toISOString(),
    FechaSalida: formatDate(isAhead(departure) ? departure : new Date(), 'YYYY-MM-DD HH:mm:ss'),
  })

  async function create(data: Partial<OrdenCarga>) {
    const Lineas = orden.Lineas?.map(linea => filledUp(linea)) ?? []
    const sent = { ...orden, ...data, ...datesOf(fields.FechaLlegada), Lineas }
    const what = `${withColon(t('commercialization.common.newExpedition'))}\n${summaryOf(Lineas)}`
    const done = await erp.operation(
      async (steps, sent) => {
        if (!(await arePalesLeft(steps, subjectOf(orden), Lineas))) return
        return steps.write(() => kind.callSave(sent), options)
      },
      { counts: { as: 'ordenCarga', what, sent, onDone: (sent, done) => finishNew(sent, done?.reply) } },
    )
    if (done) tellSaved(done.reply)
  }

  const whatUpdate = `${t('commercialization.common.editOrder')} ${numberOf(orden)}`

  /** An existing order goes out whole: what has not been changed here, as another tablet may have left it. */
  async function update(data: Partial<OrdenCarga>) {
    const changed = changedFields()
    const changes = Object.fromEntries(changed.map(field => [field, data[field]]))
    const done = await erp.operation(
      async steps => {
        const now = await ordenNow(steps, orden)
        if (!now) return
        const arrival = changed.includes('FechaLlegada') ? fields.FechaLlegada : arrivalOf(now)
        const dates = datesOf(arrival, now.FechaSalida)
        const save = (): Promise<OrdenCarga> => kind.callSave({ ...now, ...changes, ...dates })
        return steps.write(save, options)
      },
      { what: whatUpdate },
    )
    if (!done) return
    if (!isAhead(done.reply.FechaSalida)) showToday()
    tellSaved(done.reply)
    await openDocument(done.reply)
  }

  const tellSaved = (saved: OrdenCarga) =>
    BkNotification.Toast(t('commercialization.info.loadingOrderSaved', { order: numberOf(saved) }))

  async function save() {
    // An order that exists keeps what has not been changed here, however the office has written it.
    const isKept = !isNew && fields.Temperatura === opened.Temperatura
    const Temperatura = isKept ? fields.Temperatura : readTemperaturaDeCarga(fields.Temperatura)
    if (Temperatura === undefined) return
    await (isNew ? create : update)({ ...entered.value, Temperatura })
  }

  return {
    fields,
    plate,
    /** All that was to be saved may have been while another page covered this one, or be on other loads by now. */
    canSave: computed(
      () =>
        !isNew || (!!orden.Lineas?.length && orden.Lineas.every(({ CantidadPales }) => CantidadPales !== 0)),
    ),
    hasChanges: () => changedFields().length > 0,
    isSent: () => (isNew ? areLinesSent(orden.Lineas ?? []) : isUnanswered(whatUpdate)),
    newDay,
    save,
  }
}
