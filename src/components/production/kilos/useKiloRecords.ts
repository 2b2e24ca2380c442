/*
 * Holds the production records of one line and day for a list, with its sorting, its filter and
 * the removal of a record. A change of line or day alters the key of the loaded list, and a load
 * that brings records puts sorting and filter back to their defaults. What is displayed is derived
 * from the loaded rows, so sorting or filtering calls for no new load.
 */
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import dayjs from 'dayjs'
import { computed, ref, shallowRef } from 'vue'
import { containsTyped } from '@/components/common/search/searchRecords'
import { useErpCall } from '@/composables/useErpCall'
import { useLoadedList } from '@/composables/useLoadedList'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import {
  callProductionLineArticleUsed,
  callRemoveProductionLineArticleUsed,
} from '@/js/services/production/rawMaterial'
import { describeRecord, FILTERS, recordSubject, SORTS, type KiloRecord } from './kiloRecords'

/** The records of a line and a day. Each load shows them all, the latest first. */
export function useKiloRecords() {
  const linea = shallowRef<LineaProduccion | null>(null)
  const dateFilter = shallowRef<Date | null>(dayjs().startOf('day').toDate())
  const sorting = ref<keyof typeof SORTS>('FechaInicioProduccion')
  /** The list has two filters, which do not combine: the one edited last holds. */
  const filter = shallowRef<{ field: keyof typeof FILTERS; text: string }>()

  const { rows, loadAnew: reload } = useLoadedList(
    async ({ read }, options) => {
      const idLinea = linea.value?.Id
      if (!idLinea) return null
      // A refusal is passed on only while this load is still wanted, so one for a line or day
      // already left stays quiet.
      const call = () =>
        asListOrNone(
          callProductionLineArticleUsed(idLinea, dateFilter.value ?? ''),
          refusal => options.stillWanted() && options.onRefused(refusal),
        )
      const loaded = await read(call, options)
      if (loaded) {
        sorting.value = 'FechaInicioProduccion'
        filter.value = undefined
      }
      return loaded?.sort(SORTS.FechaInicioProduccion) // Equals of another sorting stay in this order.
    },
    () => `${linea.value?.Id} ${dateFilter.value}`,
  )
  const erp = useErpCall({ subject: () => linea.value && `linea:${linea.value.Id}`, reload })

  const records = computed(() => (typeof rows.value === 'string' ? [] : rows.value))
  const shown = computed(() => {
    // A string in place of rows is handed on as it is, while `records` turns it into an empty
    // list.
    if (typeof rows.value === 'string') return rows.value
    const { field = 'partida', text = '' } = filter.value ?? {}
    const matching = rows.value.filter(record => !text || containsTyped(FILTERS[field](record), text))
    // `filter` has made a new array, so sorting in place leaves the loaded order untouched.
    return matching.sort(SORTS[sorting.value])
  })

  // Nothing is sent unless the question is confirmed, and the list is reloaded only after a
  // successful write. The subject names the single record, which is narrower than the line used by
  // `erp` itself.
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

  return { erp, linea, dateFilter, sorting, filter, records, shown, reload, removeRecord }
}
