import type { ExistenciaParaRecuento, RecuentoExistencia } from '@tillora/common/almacen'
import { FormaRecuento } from '@tillora/common/enums'
import type { Respuesta } from '@tillora/common/respuesta'
import { useSettingRef } from '@tillora/settings'
import { ref, shallowRef } from 'vue'
import { reasonOf, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callDeleteCount,
  callRegularizeCount,
  callStockCount,
  callStockCountAndRegularization,
} from '@/js/services/warehouse/stockCounts'
import {
  countDateTimeText,
  countOf,
  groupLines,
  hasStockChanged,
  type CountLine,
  type InventoryCountFilter,
} from './recuento'
import { countReadOptions, readForReload, readStockOfLine } from './recuentoReads'

const REFUSAL_MS = 4000

const WRITES = {
  count: {
    call: callStockCount,
    doing: 'warehouse.info.makingCount',
    refused: 'warehouse.info.countingError',
  },
  countAndRegularize: {
    call: callStockCountAndRegularization,
    doing: 'warehouse.info.countingAndRegularizing',
    refused: 'warehouse.info.countingAndRegularizingError',
  },
  regularize: {
    call: callRegularizeCount,
    doing: 'warehouse.info.regularizing',
    refused: 'warehouse.info.regularizingError',
  },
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
  /** The lines are, or are about to be, replaced: whatever is open on one of them has to close. */
  onOutdated: () => void
}

/** The lines of one count, and its writes. Every write ends in a reload, whatever its outcome. */
export function useRecuento({ filter, counts, stock, onOutdated }: Start) {
  const erp: ErpCall = useErpCall({ subject: filter.location && `ubicacion:${filter.location.Id}`, reload })
  const formaRecuento = useSettingRef('InventarioRegularizacion.FormaRecuento')
  const groups = shallowRef(groupLines(counts, stock, filter.date))
  /** The ERP may have counts that the lines do not show, and a line counted again would be stored twice. */
  const isStale = ref(false)
  const hasFailed = ref(false)
  let isStockChanged = false

  async function reload() {
    isStockChanged = false
    isStale.value = true
    onOutdated()
    const read = await erp.read(() => readForReload(filter), { ...countReadOptions(), latest: 'lines' })
    hasFailed.value = !read && isStale.value
    if (!read) return
    groups.value = groupLines(read.counts, read.stock, filter.date)
    isStale.value = false
  }

  async function send(
    steps: Pick<ErpCall, 'write'>,
    { call, doing, refused }: typeof WRITES.count,
    lines: RecuentoExistencia[],
  ) {
    function onRefused(refusal: Respuesta) {
      tellRefusal(refused, refusal)
      return reload()
    }
    if (await steps.write(() => call(lines), { preloader: t(doing), onRefused })) await reload()
  }

  const count = (line: CountLine, quantity: number) =>
    erp.operation(async steps => {
      const stockNow = await steps.read(() => readStockOfLine(line, filter), countReadOptions())
      if (!stockNow) return
      isStockChanged = hasStockChanged(line, stockNow)
      if (isStockChanged) return BkNotification.Failure(t('warehouse.info.stockInfoUpdated'), REFUSAL_MS)
      const write = formaRecuento.value === FormaRecuento.Recuento ? WRITES.count : WRITES.countAndRegularize
      await send(steps, write, [countOf(line, quantity, filter)])
    })

  const dated = (lines: CountLine[]) =>
    lines.map(line => ({ ...line, FechaRecuento: countDateTimeText(filter.date) }))

  const remove = (lines: CountLine[]) =>
    erp.operation(async steps => {
      const { doing, refused } = lines[0]?.Regularizado ? DELETIONS.regularization : DELETIONS.count
      const reply = await steps.writeReply(() => callDeleteCount(dated(lines)), { preloader: t(doing) })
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
    add: (line: RecuentoExistencia) => erp.operation(steps => send(steps, WRITES.count, [line])),
    regularize: (lines: CountLine[]) => erp.operation(steps => send(steps, WRITES.regularize, dated(lines))),
    /** With the old quantity on the line, every further try would be refused too. */
    reloadIfStockChanged: () => isStockChanged && reload(),
  }
}
