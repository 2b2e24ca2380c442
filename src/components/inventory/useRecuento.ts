import type { ExistenciaParaRecuento, RecuentoExistencia } from '@tillora/common/almacen'
import { FormaRecuento } from '@tillora/common/enums'
import type { Respuesta } from '@tillora/common/respuesta'
import { useSettingRef } from '@tillora/settings'
import { ref, shallowRef } from 'vue'
import { isErpCallOpen, reasonOf, useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { useNewDay } from '@/composables/useNewDay'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import {
  callDeleteCount,
  callRegularizeCount,
  callStockCount,
  callStockCountAndRegularization,
} from '@/js/services/warehouse/stockCounts'
import { formatDate } from '@/js/utils/date'
import { formatNumber } from '@/js/utils/number'
import {
  countDateTimeText,
  countOf,
  groupLines,
  hasStockChanged,
  isCountedSince,
  namesOf,
  type CountLine,
  type InventoryCountFilter,
} from './recuento'
import { countReadOptions, readCountsOfLine, readForReload, readStockOfLine } from './recuentoReads'

const REFUSAL_MS = 4000

const COUNT = {
  call: callStockCount,
  doing: 'warehouse.info.makingCount',
  refused: 'warehouse.info.countingError',
}
const COUNT_AND_REGULARIZE: typeof COUNT = {
  call: callStockCountAndRegularization,
  doing: 'warehouse.info.countingAndRegularizing',
  refused: 'warehouse.info.countingAndRegularizingError',
}
const REGULARIZE = {
  doing: 'warehouse.info.regularizing',
  refused: 'warehouse.info.regularizingError',
}
const DELETIONS = {
  count: { doing: 'warehouse.info.deletingCount', refused: 'warehouse.info.deletingCountError' },
  regularization: {
    doing: 'warehouse.info.deletingRegularization',
    refused: 'warehouse.info.deletingRegularizationError',
  },
}

const tellRefusal = (key: string, refusal: Respuesta) =>
  BkNotification.Failure(`${t(key)} ${reasonOf(refusal)}`, REFUSAL_MS)

interface Start {
  filter: InventoryCountFilter
  counts: RecuentoExistencia[]
  stock: ExistenciaParaRecuento[]
  /** Whatever is open on other lines than these has to close. */
  onOutdated: (lines: CountLine[]) => void
}

/** The lines of one count, and its writes. Every write ends in a reload, whatever its outcome. */
export function useRecuento({ filter, counts, stock, onOutdated }: Start) {
  const erp: ErpCall = useErpCall({
    subject: filter.location && `ubicacion:${filter.location.Id}`,
    reload: refresh,
  })
  const formaRecuento = useSettingRef('InventarioRegularizacion.FormaRecuento')
  const groups = shallowRef(groupLines(counts, stock, filter.date))
  /** The ERP may have counts that the lines do not show, and a line counted again would be stored twice. */
  const isStale = ref(false)
  const hasFailed = ref(false)
  let isStockChanged = false

  /** Leaves alone what is entered for a line that has not changed. */
  async function refresh() {
    isStockChanged = false
    isStale.value = true
    const read = await erp.read(() => readForReload(filter), { ...countReadOptions(), latest: 'lines' })
    hasFailed.value = !read && isStale.value
    if (read) {
      groups.value = groupLines(read.counts, read.stock, filter.date)
      isStale.value = false
    }
    onOutdated(read ? groups.value.flatMap(({ items }) => items) : [])
    return !!read
  }

  useNewDay(today => {
    if (filter.isDateChosen) return
    filter.date = today.toISOString()
    BkNotification.Alert(t('warehouse.info.countDateIsNow', { date: formatDate(today, 'DD/MM/YYYY') }))
    void refresh()
  }, isErpCallOpen)

  function reload() {
    onOutdated([])
    return refresh()
  }

  const savingOptions = ({ doing, refused }: { doing: string; refused: string }) => ({
    preloader: t(doing),
    reload,
    onRefused(refusal: Respuesta) {
      tellRefusal(refused, refusal)
      return reload()
    },
  })

  async function sendCount(steps: ErpSteps, line: RecuentoExistencia, { call, ...texts } = COUNT) {
    const done = await steps.write(call, {
      ...savingOptions(texts),
      counts: {
        as: 'recuento',
        what: `${withColon(namesOf(line))} ${formatNumber(line.CantidadRecontada, 6)}`,
        sent: [line],
        onDone: refresh,
        shownByReload: true,
      },
    })
    if (done) onOutdated([])
  }

  /** The ERP would keep a second count beside that of another device. */
  async function refuseCounted(line: RecuentoExistencia, countsNow: RecuentoExistencia[]) {
    const listed = groups.value.flatMap(({ items }) => items)
    if (!isCountedSince(line, countsNow, listed)) return false
    BkNotification.Failure(t('warehouse.info.similarCountAlreadyExists'), REFUSAL_MS)
    await refresh()
    return true
  }

  const count = (line: CountLine, quantity: number) =>
    erp.operation(async steps => {
      const readLine = () => Promise.all([readStockOfLine(line, filter), readCountsOfLine(line, filter)])
      const [stockNow, countsNow] = (await steps.read(readLine, countReadOptions())) ?? []
      if (!stockNow || !countsNow || (!line.eRec && (await refuseCounted(line, countsNow)))) return
      isStockChanged = hasStockChanged(line, stockNow, groups.value[0]?.items ?? [])
      if (isStockChanged) return BkNotification.Failure(t('warehouse.info.stockInfoUpdated'), REFUSAL_MS)
      const isCountOnly = formaRecuento.value === FormaRecuento.Recuento
      await sendCount(steps, countOf(line, quantity, filter), isCountOnly ? COUNT : COUNT_AND_REGULARIZE)
    })

  const dated = (lines: CountLine[]) =>
    lines.map(line => ({ ...line, FechaRecuento: countDateTimeText(filter.date) }))

  async function regularize(lines: CountLine[]) {
    if (await erp.write(() => callRegularizeCount(dated(lines)), savingOptions(REGULARIZE))) await reload()
  }

  const remove = (lines: CountLine[]) =>
    erp.operation(async steps => {
      const { doing, refused } = lines[0]?.Regularizado ? DELETIONS.regularization : DELETIONS.count
      const reply = await steps.writeReply(() => callDeleteCount(dated(lines)), {
        preloader: t(doing),
        reload,
      })
      if (!reply) return
      const verdicts = reply.respuestasValidacion ?? []
      for (const { valor, mensaje } of verdicts)
        if (valor) BkNotification.Toast(t('warehouse.info.deletedSuccessfully'))
        else BkNotification.Failure(mensaje || t(refused), REFUSAL_MS)
      if (!reply.Valor && !verdicts.length) tellRefusal(refused, reply)
      await reload()
    })

  return {
    groups,
    isStale,
    hasFailed,
    reload,
    count,
    remove,
    regularize,
    add: (line: RecuentoExistencia) =>
      erp.operation(async steps => {
        const countsNow = await steps.read(() => readCountsOfLine(line, filter), countReadOptions())
        if (countsNow && !(await refuseCounted(line, countsNow))) await sendCount(steps, line)
      }),
    /** With the old quantity on the line, every further try would be refused too. */
    reloadIfStockChanged: () => isStockChanged && reload(),
  }
}
