import type { Entidad } from '@tillora/common/entidad'
import type {
  ClienteReparacion,
  DatosParteReparacion,
  DireccionReparacion,
} from '@tillora/common/reparaciones'
import { useParamRef } from '@tillora/params'
import { computed, onMounted, reactive, watch } from 'vue'
import { filtroOf } from '@/components/common/search/searchKind'
import { useErpCall } from '@/composables/useErpCall'
import { usePage } from '@/js/common/pageStack'
import { ProductionLocations } from '@/js/enums/externalRepairParts'
import { t } from '@/js/i18n'
import { callFetchClients, callFetchProductionActivities } from '@/js/services/repairs/lookups'
import { callCreateOrderAndPartForClient } from '@/js/services/repairs/parts'
import { useRepairPartsStore } from '@/js/stores/repairParts'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { formatDayToISO } from '@/js/utils/date'
import { reasonOr, subjectOf } from '../repairCalls'
import { enterpriseGroupId } from '../useRepairParts'
import { useMachineFields } from './useMachineFields'

const inGroup =
  <Row>(call: (search: { filter: string; enterpriseGroupId: number }) => Promise<Row[]>) =>
  async (text: string) => {
    const id = enterpriseGroupId()
    return id ? call({ filter: text && filtroOf(text), enterpriseGroupId: id }) : null
  }

export const fetchClients = inGroup(callFetchClients)
export const fetchProductionActivities = inGroup(callFetchProductionActivities)

const onlyOrDefault = (records: Entidad[], defaultId: number | null) =>
  records.length === 1 ? records[0] : records.find(({ Id }) => Id === defaultId)

/** The form of a new repair order with its part. */
export function useNewRepair(focusSerial: () => void) {
  const erp = useErpCall({ subject: subjectOf('new') })
  const { leave } = usePage()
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
  let isActivityTouched = false

  const hasPlace = computed(() => !!form.client && !!(form.address || form.line))
  const canCreate = computed(() => !!machine.serialNumber && (!form.clientRepair || !!form.address))

  function choosePlace(clientRepair: boolean) {
    form.line =
      onlyOrDefault(lines.value, useParamRef('LineaProduccionDefectoReparaciones').value) ?? form.line
    form.clientRepair = clientRepair
  }

  function chooseActivity(activity: Entidad | null) {
    isActivityTouched = true
    form.activity = activity
  }

  async function proposeActivity() {
    const activities = await erp.read(() => fetchProductionActivities(''), { background: true })
    if (!activities || isActivityTouched) return
    form.activity =
      onlyOrDefault(activities, useParamRef('ActividadProduccionDefectoReparaciones').value) ?? null
  }

  async function createNewOrderPart() {
    const { worker } = useRepairPartsStore()
    if (!worker || !form.client) return
    const datos: DatosParteReparacion = {
      ParteProduccion: {
        Fecha: formatDayToISO(form.date ?? new Date()),
        Descripcion: form.observations,
      },
      Trabajadores: [worker],
      Cliente: form.client,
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
    const done = await erp.writeAction(() => callCreateOrderAndPartForClient(datos), {
      preloader: t('newRepair.creating'),
      ...reasonOr(t('newRepair.failed')),
      askBeforeRepeat: {
        key: `nuevoParte:${machine.article?.Id}:${machine.serialNumber?.NumeroSerie}`,
        what: `${t('newRepair.title')}: ${machine.serialNumber?.NumeroSerie}`,
        onAlreadyDone: leave,
      },
    })
    if (done) await leave()
  }

  watch(
    () => form.client,
    () => (form.address = null),
  )

  const defaultPlace = useParamRef('TipoLugarReparacionPorDefecto').value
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
    ...machineFields,
  }
}
