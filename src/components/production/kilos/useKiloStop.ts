import dayjs from 'dayjs'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { askIfDone, openWrites, tellStillWaiting, type Open } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import { describeRecord, minuteOf, recordSubject, type KiloRecord, type Stop } from './kiloRecords'
import { findTraces, stopKiloRecord } from './stopKiloRecord'
import type { useKiloRecords } from './useKiloRecords'

export interface StopValues {
  Cantidad: number
  FechaFinProduccion: string
}

const mayBeLost = ({ stage }: Open) => stage === 'unanswered'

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

  /** Only the same record gets here. While its stop runs on, a second one would leave neither of the two records. */
  async function resume(earlier: Open<Stop>, now: Stop) {
    if (earlier.stage === 'givenUp') return void tellStillWaiting(earlier.what)
    const traces = await erp.read(() => findTraces(earlier.sent))
    if (!traces) return
    if (traces.isClosed) return 'done'
    const next = { ...now, open: traces.open ?? now.open, isRemoved: !traces.open }
    if (traces.open || !traces.alike) return { send: next }
    const what = t('production.kilos.stop.alike', { kilos: formatNumber(traces.alike.Cantidad, 3) })
    return askIfDone({ ...earlier, what }, next)
  }

  async function confirmStop(values: StopValues) {
    if (!stop.value || !opened.value) return
    const sent = (stop.value = { ...stop.value, closed: { ...stop.value.closed, ...values } })
    const subject = recordSubject(sent.closed.LineaProduccion, sent.open)
    function closePopup({ open }: Stop) {
      if (open.Id === stop.value?.open.Id) opened.value = false
    }
    await erp.operation(
      async (steps, sent: Stop) => {
        const outcome = await stopKiloRecord(steps, sent)
        if (outcome === 'reopened' || outcome === 'gone') closePopup(sent)
        if (outcome !== 'closed') void reload()
        return outcome && outcome === 'closed'
      },
      {
        subject,
        counts: {
          as: 'paradaKilos',
          what: describeRecord(sent.closed),
          sent,
          decide: earlier => resume(earlier, sent),
          onDone(done) {
            closePopup(done)
            void reload()
          },
        },
      },
    )
    // It runs on without the popup, and tells its end.
    if (openWrites('paradaKilos', subject).some(({ stage }) => stage === 'givenUp')) closePopup(sent)
  }

  return reactive({ stop, opened, unfinished, showUnfinished, beginStop, confirmStop })
}
