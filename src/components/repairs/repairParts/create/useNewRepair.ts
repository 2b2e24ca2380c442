/*
 * Gathers a new repair order and sends it with its part in one request. The machine fields come
 * from useMachineFields, which follows the client of this form and shares its erp. The place gets
 * its default during setup, and an activity is proposed once the page is mounted. A request is a
 * snapshot of the form: when it is done, the form is compared with it to decide whether the page
 * may be left. Going back asks first while such a request is still open.
 */
import { sameContent, type Entidad } from '@tillora/common/entidad'
import type {
  ClienteReparacion,
  DatosParteReparacion,
  DireccionReparacion,
} from '@tillora/common/reparaciones'
import { useParamRef } from '@tillora/params'
import type { Trabajador } from '@tillora/common/sujetos'
import { computed, onMounted, reactive, watch } from 'vue'
import { filtroOf } from '@/components/common/search/searchKind'
import { byToast, newEntry, openWrites, useErpCall } from '@/composables/useErpCall'
import { askDialog, BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { ProductionLocations } from '@/js/enums/externalRepairParts'
import { t, withColon } from '@/js/i18n'
import { callFetchClients, callFetchProductionActivities } from '@/js/services/repairs/lookups'
import { callCreateOrderAndPartForClient } from '@/js/services/repairs/parts'
import { useRepairPartsStore } from '@/js/stores/repairParts'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { formatDayToISO } from '@/js/utils/date'
import { dayText } from '../partTexts'
import { subjectOf } from '../repairCalls'
import { enterpriseGroupId } from '../useRepairParts'
import { useMachineFields } from './useMachineFields'

/**
 * Adds the enterprise group to a search, read anew at each call. Without a group the result is
 * null and nothing is requested; an empty text goes out as it is, without filtroOf.
 */
const inGroup =
  <Row>(call: (search: { filter: string; enterpriseGroupId: number }) => Promise<Row[]>) =>
  async (text: string) => {
    const id = enterpriseGroupId()
    return id ? call({ filter: text && filtroOf(text), enterpriseGroupId: id }) : null
  }

export const fetchClients = inGroup(callFetchClients)
export const fetchProductionActivities = inGroup(callFetchProductionActivities)

/**
 * A single record wins whatever the default is: record 7 alone is taken even if the default is 3.
 * Of 3 and 7 the default 3 is taken, and of 5 and 7 none, which gives undefined.
 */
const onlyOrDefault = (records: Entidad[], defaultId: number | null) =>
  records.length === 1 ? records[0] : records.find(({ Id }) => Id === defaultId)

/** The form of a new repair order with its part. */
export function useNewRepair(focusSerial: () => void) {
  const subject = subjectOf('new')
  const erp = useErpCall({ subject })
  const { leave, isActive } = usePage()
  const lines = computed<Entidad[]>(() => useTraceabilityStore().getLineasProduccion)

  const form = reactive({
    clientRepair: true,
    client: null as ClienteReparacion | null,
    address: null as DireccionReparacion | null,
    line: null as Entidad | null,
    activity: null as Entidad | null,
    date: null as Date | null,
    observations: '',
  })
  const machineFields = useMachineFields(erp, () => form.client, focusSerial)
  const { machine } = machineFields
  // Made once for the form, so a second try after a failure carries the same entry as the first.
  const entry = newEntry()
  let isActivityTouched = false
  let isSent = false

  const hasPlace = computed(() => !!form.client && !!(form.address || form.line))
  // The address is required for a repair at the client's; the production line is weighed in
  // hasPlace alone.
  const canCreate = computed(() => !!machine.serialNumber && (!form.clientRepair || !!form.address))

  function choosePlace(clientRepair: boolean) {
    // Without a single or default line, the one chosen before stays.
    form.line =
      onlyOrDefault(lines.value, useParamRef('LineaProduccionDefectoReparaciones').value) ?? form.line
    form.clientRepair = clientRepair
  }

  function chooseActivity(activity: Entidad | null) {
    // Set for a cleared activity as well, so that a late proposal does not fill the field again.
    isActivityTouched = true
    form.activity = activity
  }

  async function proposeActivity() {
    const activities = await erp.read(() => fetchProductionActivities(''), { background: true })
    // Checked after the read, because the user may have chosen while it was running.
    if (!activities || isActivityTouched) return
    form.activity =
      onlyOrDefault(activities, useParamRef('ActividadProduccionDefectoReparaciones').value) ?? null
  }

  /** The form as a request. */
  function datosOf(worker: Trabajador, dayWithoutDate = formatDayToISO(new Date())): DatosParteReparacion {
    // Callers make sure that there is a client. Just the chosen kind of place is sent: an address
    // entered earlier stays out once the repair is set to a production line.
    return {
      ParteProduccion: {
        Fecha: form.date ? formatDayToISO(form.date) : dayWithoutDate,
        Descripcion: form.observations,
      },
      Trabajadores: [worker],
      Cliente: form.client!,
      ArticuloOrdenProduccion: machine.article,
      ArticuloNumeroSerie: machine.serialNumber,
      ActividadProduccion: form.activity,
      ...(form.clientRepair
        ? { TipoLugarProduccionParaReparaciones: ProductionLocations.ADDRESS, Direccion: form.address }
        : {
            TipoLugarProduccionParaReparaciones: ProductionLocations.PRODUCTION_LINE,
            LineaProduccion: form.line,
          }),
    }
  }

  /** What has been entered since is another repair, or belongs to this one and is not in the ERP. */
  function leaveIfStill(sent: DatosParteReparacion) {
    if (!form.client || !isActive.value) return
    // Worker and day are taken from the request, so that a difference can come from the form
    // alone. Without a date in the form, a request sent at 23:59 and answered at 00:01 would
    // otherwise seem changed.
    const now = datosOf(sent.Trabajadores![0]!, sent.ParteProduccion.Fecha)
    if (sameContent(now, sent)) return leave()
    BkNotification.Toast(t('newRepair.changedSince'), 6000)
  }

  async function createNewOrderPart() {
    const { worker } = useRepairPartsStore()
    if (!worker || !form.client) return
    isSent = true
    // The day in the texts comes from this snapshot, so it is the day that was sent even if the
    // form changes during the write.
    const sent = datosOf(worker)
    const day = dayText(sent.ParteProduccion.Fecha)
    const done = await erp.writeAction(callCreateOrderAndPartForClient, {
      preloader: t('newRepair.creating'),
      ...byToast(t('newRepair.failed')),
      counts: {
        as: 'parte',
        what: [
          `${withColon(t('newRepair.title'))} ${form.client.Sujeto.NombreCompleto}`,
          machine.serialNumber?.NumeroSerie,
          day,
        ].join(', '),
        sent,
        entries: [entry],
        onDone: leaveIfStill,
      },
    })
    // The list may show other days.
    if (done) BkNotification.Toast(t('newRepair.created', { day }))
  }

  /** What waits for an answer may still be refused, and would have to be entered again. */
  async function back() {
    // A function, because the state is looked up again: once here, and by the dialog, which
    // receives it too.
    const isSettled = () => !openWrites('parte', subject).length
    if (isSent && !isSettled()) {
      const question = {
        title: t('common.unconfirmed.title'),
        text: t('newRepair.leaveQuestion'),
        buttons: [{ text: t('common.cancel') }, { text: t('newRepair.leave'), look: 'danger' as const }],
      }
      // Leaving is the second button, index 1. Cancelling and closing the question both stay on
      // the page.
      if ((await askDialog(question, isSettled)) !== 1) return
    }
    await leave()
  }

  // An address belongs to its client, so another client empties it.
  watch(
    () => form.client,
    () => (form.address = null),
  )

  const defaultPlace = useParamRef('TipoLugarReparacionPorDefecto').value
  // Without a default, or with the address as default, the form keeps its initial clientRepair.
  if (defaultPlace && defaultPlace !== ProductionLocations.ADDRESS) choosePlace(false)
  onMounted(proposeActivity)

  return {
    form,
    lines,
    hasPlace,
    canCreate,
    choosePlace,
    chooseActivity,
    createNewOrderPart,
    back,
    ...machineFields,
  }
}
