import type { LineaProduccion } from '@tillora/common/traceability/linea'
import dayjs from 'dayjs'
import { ref, shallowRef, watch } from 'vue'
import { containsTyped } from '@/components/common/search/searchRecords'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callProductionLineArticleUsed,
  callRemoveProductionLineArticleUsed,
} from '@/js/services/production/rawMaterial'
import { describeRecord, FILTERS, recordSubject, SORTS, type KiloRecord } from './kiloRecords'

/** The records of a line and a day. Each load shows them all, the latest first. */
export function useKiloRecords() {
  const linea = shallowRef<LineaProduccion | null>(null)
  const erp: ErpCall = useErpCall({ subject: () => linea.value && `linea:${linea.value.Id}`, reload })
  const dateFilter = shallowRef<Date | null>(dayjs().startOf('day').toDate())
  const records = shallowRef<KiloRecord[]>([])
  /** Null: no text narrows the list. */
  const filtered = shallowRef<KiloRecord[] | null>(null)
  const state = ref<'loading' | 'failed' | 'loaded'>('loaded')

  function show(loaded: KiloRecord[], as: typeof state.value) {
    records.value = loaded.sort(SORTS.FechaInicioProduccion)
    filtered.value = null
    state.value = as
  }

  async function reload() {
    const idLinea = linea.value?.Id
    erp.forget('records')
    show([], idLinea ? 'loading' : 'loaded')
    if (!idLinea) return
    const loaded = await erp.read(() => callProductionLineArticleUsed(idLinea, dateFilter.value ?? ''), {
      preloader: false,
      latest: 'records',
      tellFailure() {
        show([], 'failed')
        BkNotification.Failure(t('production.kilos.notLoaded'))
      },
    })
    if (loaded) show(loaded, 'loaded')
  }
  watch([linea, dateFilter], reload)

  /** The two filters do not combine: the one edited last holds. */
  function filterBy(field: keyof typeof FILTERS, text: string) {
    const matches = (record: KiloRecord) => containsTyped(FILTERS[field](record), text)
    filtered.value = text ? records.value.filter(matches) : null
  }

  function sortBy(field: keyof typeof SORTS) {
    const shown = filtered.value ? filtered : records
    shown.value = [...(shown.value ?? [])].sort(SORTS[field])
  }

  const removeRecord = (record: KiloRecord) =>
    erp.operation(
      async steps => {
        const title = t('production.kilos.remove.title')
        const text = `${describeRecord(record)}\n${t('production.kilos.remove.question')}`
        if (!(await steps.ask(() => confirm({ title, text, danger: true, onSheet: true })))) return
        const options = { preloader: t('production.kilos.remove.preloader') }
        if (await steps.write(() => callRemoveProductionLineArticleUsed([record]), options)) void reload()
      },
      {
        what: t('production.kilos.remove.what', { record: describeRecord(record) }),
        subject: linea.value && recordSubject(linea.value, record),
      },
    )

  return { erp, linea, dateFilter, records, filtered, state, reload, filterBy, sortBy, removeRecord }
}
