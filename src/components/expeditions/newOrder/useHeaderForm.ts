import { objectEntries } from '@tillora/common/objects'
import { EstadoOrdenCarga, type OrdenCarga, type Vehiculo } from '@tillora/common/sales/expedicion'
import { computed, reactive, shallowReactive, watch } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t, withColon } from '@/js/i18n'
import { formatDate, toDate } from '@/js/utils/date'
import { formatTypedNumber } from '@/js/utils/number'
import { alerted } from '../erpFailure'
import { LIST_PATH, type ExpeditionKind } from '../expeditionKind'
import { fetchOrden, numberOf, subjectOf } from '../ordenCarga'
import { readTemperatura } from '../temperatura'
import { filledUp, linesWithout, newOrden, summaryOf } from './draft'

/** The transport data of an order. Saving creates the order while its `Id` is 0. */
export function useHeaderForm(handed: OrdenCarga, kind: ExpeditionKind, isNew: boolean) {
  const orden = reactive(handed)
  const { stack, isActive } = usePage()
  const erp = useErpCall({ subject: () => subjectOf(orden) })
  const { MuelleCarga, Transportista, Conductor, Dni, Temperatura, Matricula2, Observaciones } = orden
  const now = new Date().toISOString()
  const fields = shallowReactive({
    MuelleCarga,
    Transportista,
    Conductor,
    Dni,
    Temperatura: typeof Temperatura === 'number' ? formatTypedNumber(Temperatura, 3) : (Temperatura ?? ''),
    Matricula2,
    Observaciones,
    FechaLlegada: (isNew && orden.FechaLlegada) || now,
  })
  const plate = shallowReactive({ vehiculo: null as Vehiculo | null, typed: orden.Matricula ?? '' })
  const entered = computed(() => ({
    ...fields,
    Matricula: plate.vehiculo?.Matricula ?? (plate.typed.trim() || null),
  }))
  const opened = entered.value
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
    orden.Lineas = linesWithout(orden.Lineas ?? [], sent.Lineas ?? [])
    if (orden.Lineas.length)
      return BkNotification.Toast(t('commercialization.info.linesLeftForNextOrder'), 6000)
    Object.assign(orden, newOrden())
    if (saved) await openDocument(saved)
    else if (isActive.value) await stack.returnTo(LIST_PATH, { reload: true })
  }

  async function save() {
    const Temperatura = readTemperatura(fields.Temperatura)
    if (Temperatura === undefined) return
    // An existing order goes out whole: what has not been changed here, as another tablet may have left it.
    const present = isNew ? orden : await erp.read(async () => (await fetchOrden(orden)) ?? orden)
    if (!present) return
    const Lineas = isNew ? present.Lineas?.map(linea => filledUp(linea)) : present.Lineas
    const data = objectEntries({ ...entered.value, Temperatura })
    const sent: OrdenCarga = {
      ...present,
      ...Object.fromEntries(data.filter(([field]) => isNew || entered.value[field] !== opened[field])),
      Lineas,
      EstadoOrdenCarga: EstadoOrdenCarga.Pendiente,
      FechaLlegada: toDate(fields.FechaLlegada).toISOString(),
      FechaSalida: formatDate(new Date(), 'YYYY-MM-DD HH:mm:ss'),
    }
    const options = {
      onRefused: alerted(kind.text('commercialization.info.loadingOrderNotCreated')).onRefused,
      tellFailure: alerted(t('common.error')).tellFailure, // It may have been saved all the same.
      preloader: kind.text('commercialization.info.savingLoadingOrder'),
    }
    const counts = {
      as: 'ordenCarga',
      what: `${withColon(t('commercialization.common.newExpedition'))}\n${summaryOf(Lineas ?? [])}`,
      sent,
      onDone: finishNew,
    } as const
    // Without new lines, an order that is saved twice is the same.
    const update = (): Promise<OrdenCarga> => kind.callSave(sent)
    const done = await (isNew ? erp.write(kind.callSave, { ...options, counts }) : erp.write(update, options))
    if (!done) return
    BkNotification.Toast(t('commercialization.info.loadingOrderSaved', { order: numberOf(done.reply) }))
    if (!isNew) await openDocument(done.reply)
  }

  return {
    fields,
    plate,
    /** All that was to be saved may have been, while another page covered this one. */
    canSave: computed(() => !isNew || !!orden.Lineas?.length),
    save,
  }
}
