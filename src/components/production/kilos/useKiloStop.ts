import dayjs from 'dayjs'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { askIfDone, openWrites, type Open } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import { describeRecord, minuteOf, type KiloRecord, type Stop } from './kiloRecords'
import { findTraces, stopKiloRecord } from './stopKiloRecord'
import type { useKiloRecords } from './useKiloRecords'

export interface StopValues {
  Cantidad: number
  FechaFinProduccion: string
}

const mayBeLost = ({ stage }: Open) => stage === 'givenUp' || stage === 'unanswered'

/** A stop stays open until the ERP is known to hold one of its two records, and is offered again till then. */
export function useKiloStop({ erp, linea, dateFilter, records, reload }: ReturnType<typeof useKiloRecords>) {
  const stop = shallowRef<Stop>()
  const opened = ref(false)
  const unfinished = computed(
    () => openWrites<Stop>('paradaKilos', `linea:${linea.value?.Id}`).find(mayBeLost)?.sent,
  )

  function show(shown: Stop) {
    stop.value = shown
    opened.value = true
  }
  const showUnfinished = () => unfinished.value && show(unfinished.value)
  watch(unfinished, () => opened.value || showUnfinished())

  function beginStop(open: KiloRecord) {
    if (!linea.value || showUnfinished()) return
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

  async function resume(earlier: Open<Stop>, now: Stop) {
    if (earlier.sent.open.Id !== now.open.Id) {
      if (!mayBeLost(earlier)) return { send: now }
      return void show(earlier.sent)
    }
    const traces = await erp.read(() => findTraces(earlier.sent))
    if (!traces) return
    if (traces.isClosed) return 'done'
    const next = { ...now, open: traces.open ?? now.open, isRemoved: !traces.open }
    if (traces.open || !(traces.alike || earlier.stage === 'givenUp')) return { send: next }
    const kilos = traces.alike && formatNumber(traces.alike.Cantidad, 3)
    const what = kilos ? t('production.kilos.stop.alike', { kilos }) : earlier.what
    return askIfDone({ ...earlier, what }, next)
  }

  async function confirmStop(values: StopValues) {
    if (!stop.value || !opened.value) return
    const sent = (stop.value = { ...stop.value, closed: { ...stop.value.closed, ...values } })
    await erp.operation(
      async (steps, sent: Stop) => {
        const outcome = await stopKiloRecord(steps, sent)
        if (outcome === 'reopened' || outcome === 'gone') opened.value = false
        if (outcome !== 'closed') void reload()
        return outcome && outcome === 'closed'
      },
      {
        subject: `linea:${sent.closed.LineaProduccion.Id}`,
        counts: {
          as: 'paradaKilos',
          what: describeRecord(sent.closed),
          sent,
          decide: earlier => resume(earlier, sent),
          onDone({ open }) {
            if (open.Id === stop.value?.open.Id) opened.value = false
            void reload()
          },
        },
      },
    )
  }

  return reactive({ stop, opened, unfinished, showUnfinished, beginStop, confirmStop })
}
