import dayjs from 'dayjs'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { openWrites, tellStillWaiting, type Tap } from '@/composables/useErpCall'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import { describeRecord, minuteOf, recordSubject, type KiloRecord, type Stop } from './kiloRecords'
import { findTraces, stopKiloRecord } from './stopKiloRecord'
import type { useKiloRecords } from './useKiloRecords'

export interface StopValues {
  Cantidad: number
  FechaFinProduccion: string
}

const isRunningOn = (subject: Tap['subjects']) =>
  openWrites('paradaKilos', subject).some(({ stage }) => stage === 'givenUp')

/** A stop stays open until the ERP is known to hold one of its two records, and is offered again till then. */
export function useKiloStop({ erp, linea, dateFilter, records, reload }: ReturnType<typeof useKiloRecords>) {
  const stop = shallowRef<Stop>()
  const opened = ref(false)
  const halfDone = computed(() =>
    openWrites<Stop>('paradaKilos', `linea:${linea.value?.Id}`).filter(({ stage }) => stage === 'unanswered'),
  )
  const earlierTryOf = ({ open }: Stop) => halfDone.value.find(({ sent }) => sent.open.Id === open.Id)
  const isResumed = computed(() => !!stop.value && !!earlierTryOf(stop.value))
  const unfinished = computed(() => halfDone.value[0]?.sent)
  let offered: Stop | undefined

  function show(shown: Stop) {
    stop.value = shown
    opened.value = true
  }
  const showUnfinished = () => unfinished.value && show(unfinished.value)
  watch(unfinished, () => opened.value || showUnfinished())

  /** An unfinished one comes first, once: the ERP may go on refusing it. */
  function beginStop(open: KiloRecord) {
    if (!linea.value) return
    if (unfinished.value !== offered) {
      offered = unfinished.value
      if (offered) return show(offered)
    }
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

  function closePopup({ open }: Stop) {
    if (open.Id === stop.value?.open.Id) opened.value = false
  }

  /** What an earlier try has left in the ERP decides how this one goes on. Undefined when nothing is to be sent. */
  async function resume(tried: Stop, now: Stop) {
    const traces = await erp.read(() => findTraces(tried))
    if (!traces) return
    const next = {
      isDone: traces.isClosed,
      sent: { ...now, open: traces.open ?? now.open, isRemoved: !traces.open },
    }
    if (traces.isClosed || traces.open || !traces.alike) return next
    const pressed = await askDialog({
      title: t('common.unconfirmed.title'),
      text: t('production.kilos.stop.alike', { kilos: formatNumber(traces.alike.Cantidad, 3) }),
      vertical: true,
      buttons: [
        { text: t('common.cancel') },
        { text: t('common.unconfirmed.done') },
        { text: t('common.unconfirmed.sendAgain') },
      ],
    })
    return pressed ? { ...next, isDone: pressed === 1 } : undefined
  }

  async function confirmStop(values: StopValues) {
    if (!stop.value || !opened.value) return
    const shown = { ...stop.value, closed: { ...stop.value.closed, ...values } }
    const tried = earlierTryOf(shown)
    const subject = tried?.subjects ?? recordSubject(shown.closed.LineaProduccion, shown.open)
    if (isRunningOn(subject)) {
      opened.value = false
      return tellStillWaiting(describeRecord(shown.open)) // A second stop would leave neither of the two records.
    }
    const next = tried ? await resume(tried.sent, shown) : { isDone: false, sent: shown }
    if (!next) return
    const { isDone, sent } = next
    stop.value = sent
    await erp.operation(
      async (steps, sent: Stop) => {
        const outcome = await stopKiloRecord(steps, sent)
        if (outcome === 'reopened' || outcome === 'gone') {
          closePopup(sent)
          void reload() // The list may have been loaded in between, when the record was nowhere.
        }
        return outcome && outcome === 'closed'
      },
      {
        subject,
        counts: {
          as: 'paradaKilos',
          what: describeRecord(sent.closed),
          sent,
          look: async () => isDone,
          onDone() {
            closePopup(sent)
            void reload()
          },
        },
      },
    )
    // The stop runs on without the popup, and tells its end.
    if (isRunningOn(subject)) closePopup(sent)
  }

  return reactive({ stop, opened, isResumed, unfinished, showUnfinished, beginStop, confirmStop })
}
