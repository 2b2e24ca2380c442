import dayjs from 'dayjs'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { forgetUnconfirmed, isLocked, tellStillWaiting, type ErpSteps } from '@/composables/useErpCall'
import { askIfDone } from '@/js/common/erp/unconfirmed'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { useUnconfirmedWritesStore } from '@/js/stores/unconfirmedWrites'
import { formatNumber } from '@/js/utils/number'
import { minuteOf, type KiloRecord, type Stop } from './kiloRecords'
import { lookFor, stopKiloRecord } from './stopKiloRecord'
import type { useKiloRecords } from './useKiloRecords'

export interface StopValues {
  Cantidad: number
  FechaFinProduccion: string
}

/** What is left of a stop that was cut short. Undefined when neither the ERP nor the operator tells. */
async function resume(steps: ErpSteps, stop: Stop) {
  const traces = await lookFor(steps, stop)
  if (!traces?.alike || traces.open || traces.isClosed) return traces
  const answer = await askIfDone(
    t('common.unconfirmed.title'),
    t('production.kilos.stop.alike', { kilos: formatNumber(traces.alike.Cantidad, 3) }),
  )
  return answer && { ...traces, isClosed: answer === 'done' }
}

/** A stop is noted on the device until the ERP is known to hold one of its two records, and offered again till then. */
export function useKiloStop({ erp, linea, dateFilter, records, reload }: ReturnType<typeof useKiloRecords>) {
  const store = useUnconfirmedWritesStore()
  const stop = shallowRef<Stop>()
  const opened = ref(false)

  const keyOf = (idLinea?: number) => `kilosStop:${idLinea}`
  const notedFor = (idLinea?: number) => store.notes[keyOf(idLinea)]?.sent as Stop | undefined
  const unfinished = computed(() =>
    erp.busy.value || isLocked(`linea:${linea.value?.Id}`) ? undefined : notedFor(linea.value?.Id),
  )

  function show(shown: Stop) {
    stop.value = shown
    opened.value = true
  }
  watch(unfinished, noted => noted && !opened.value && show(noted))

  function beginStop(open: KiloRecord) {
    if (!linea.value) return
    if (erp.busy.value || notedFor(linea.value.Id)) return tellStillWaiting()
    const { Partida = null, Articulo = null, Cantidad, FechaInicioProduccion } = open
    show({
      open,
      closed: {
        Id: 0,
        LineaProduccion: linea.value,
        Partida,
        Articulo,
        Cantidad,
        FechaInicioProduccion: minuteOf(FechaInicioProduccion),
        FechaFinProduccion: dayjs().format('YYYY-MM-DD H:mm'),
      },
      listedOn: dateFilter.value?.toISOString() ?? '',
      otherIds: records.value.filter(record => record !== open).map(({ Id }) => Id),
    })
  }

  const confirmStop = (values: StopValues) =>
    erp.operation(async steps => {
      if (!stop.value || !opened.value) return
      const { closed, open } = stop.value
      const idLinea = closed.LineaProduccion.Id
      const earlier = notedFor(idLinea)
      const traces = earlier ? await resume(steps, earlier) : { open, isClosed: false }
      if (!traces) return

      const sent = (stop.value = {
        ...stop.value,
        open: traces.open ?? open,
        closed: { ...closed, ...values },
      })
      store.notes[keyOf(idLinea)] = { sent }
      const outcome = traces.isClosed ? 'closed' : await stopKiloRecord(steps, sent, !traces.open)
      if (outcome !== 'inDoubt') forgetUnconfirmed(keyOf(idLinea))
      if (outcome === 'closed' || outcome === 'reopened') opened.value = false
      void reload()
    })

  async function mayClose() {
    if (!unfinished.value) return true
    const key = keyOf(linea.value?.Id)
    const isDropped = await confirm({
      title: t('production.kilos.stop.dropTitle'),
      text: t('production.kilos.stop.dropText'),
      danger: true,
    })
    if (isDropped) forgetUnconfirmed(key)
    return isDropped
  }

  return reactive({
    stop,
    opened,
    isUnfinished: computed(() => !!unfinished.value),
    beginStop,
    confirmStop,
    mayClose,
  })
}
