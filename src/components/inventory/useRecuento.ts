/*
 * Holds the lines of one count in groups and sends its counts, regularizations and deletions. Each
 * write runs as an operation that first reads again what the ERP has now, and stops if that no
 * longer fits what the user saw. Afterwards `refresh` replaces the groups, and `onOutdated` tells
 * the caller which lines may keep what is open on them. `isStale` is set from the start of a
 * refresh until one succeeds.
 */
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
  countDateText,
  countDateTimeText,
  countMadeSince,
  countOf,
  groupLines,
  hasStockChanged,
  isStored,
  namesOf,
  namesOfAll,
  type CountLine,
  type InventoryCountFilter,
} from './recuento'
import {
  countReadOptions,
  readCounts,
  readCountsOfLine,
  readForReload,
  readStockOfLine,
} from './recuentoReads'

const REFUSAL_MS = 4000

/**
 * Both kinds have one shape, so `sendCount` takes the call, its texts and the flag for `isStored`
 * from the same record and they cannot get mixed. The texts are translation keys, looked up only
 * when they are shown.
 */
const COUNT = {
  call: callStockCount,
  regularizes: false,
  doing: 'warehouse.info.makingCount',
  refused: 'warehouse.info.countingError',
}
const COUNT_AND_REGULARIZE: typeof COUNT = {
  call: callStockCountAndRegularization,
  regularizes: true,
  doing: 'warehouse.info.countingAndRegularizing',
  refused: 'warehouse.info.countingAndRegularizingError',
}
const REGULARIZE = {
  doing: 'warehouse.info.regularizing',
  refused: 'warehouse.info.regularizingError',
}
const DELETIONS = {
  count: {
    name: 'warehouse.labels.count',
    doing: 'warehouse.info.deletingCount',
    refused: 'warehouse.info.deletingCountError',
  },
  regularization: {
    name: 'warehouse.labels.regularization',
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

/** The lines of one count, and its writes. Every write that was sent ends in a reload. */
export function useRecuento({ filter, counts, stock, onOutdated }: Start) {
  // The type is written out because `refresh` uses `erp` while `erp` is being given `refresh`, and
  // inference would go round in a circle.
  const erp: ErpCall = useErpCall({
    subject: filter.location && `ubicacion:${filter.location.Id}`,
    reload: refresh,
  })
  const formaRecuento = useSettingRef('InventarioRegularizacion.FormaRecuento')
  const groups = shallowRef(groupLines(counts, stock, filter.date))
  const listed = () => groups.value.flatMap(({ items }) => items)
  /** The ERP may have counts that the lines do not show, and a line counted again would be stored twice. */
  const isStale = ref(false)
  const hasFailed = ref(false)

  /** Leaves alone what is entered for a line that has not changed. Each count reads its own line again. */
  async function refresh() {
    isStale.value = true
    const read = await erp.read(() => readForReload(filter), { ...countReadOptions(), latest: 'lines' })
    // A read without a result counts as failed only while the lines are still stale: another
    // refresh may have succeeded in the meantime. A read that succeeds sets this back to false.
    hasFailed.value = !read && isStale.value
    if (!read) return false
    // The groups are replaced before `onOutdated` is called, as `listed` reads the new ones.
    groups.value = groupLines(read.counts, read.stock, filter.date)
    isStale.value = false
    onOutdated(listed())
    return true
  }

  // A date that the user chose stays. Otherwise the filter moves to today before the refresh,
  // which reads by that date.
  function beginDay(today: Date) {
    if (filter.isDateChosen) return
    filter.date = today.toISOString()
    BkNotification.Alert(t('warehouse.info.countDateIsNow', { date: formatDate(today, 'DD/MM/YYYY') }))
    void refresh()
  }
  useNewDay(beginDay, { isOccupied: isErpCallOpen, shown: new Date(filter.date) })

  function reload() {
    // An empty list closes everything that is open before the read starts, unlike a plain
    // `refresh`, which keeps what belongs to lines still listed.
    onOutdated([])
    return refresh()
  }

  const countsListed = () => listed().filter(({ eRec }) => eRec)

  /** `countsNow` are the ERP's right before it. */
  function sendCount(
    steps: ErpSteps<true>,
    line: RecuentoExistencia,
    countsNow: RecuentoExistencia[],
    { call, doing, refused, regularizes } = COUNT,
  ) {
    // Collected before the write, because the refresh in `look` replaces the groups. With the
    // counts just read it also covers those that the lines did not show yet, so that they are not
    // taken for the new one.
    const before = [...countsListed(), ...countsNow]
    return steps.write(() => call([line]), {
      preloader: t(doing),
      onRefused: refusal => tellRefusal(refused, refusal),
      // The refresh has to end first, as `countsListed` then gives the counts after the write. If
      // it fails the answer is undefined, neither stored nor not stored.
      look: async () => ((await refresh()) ? isStored(line, before, countsListed(), regularizes) : undefined),
    })
  }

  // The entry is made of day, goods and batch, and leaves out the quantity: counting the same
  // goods as 10 and then as 12 gives the same entry. Goods without a batch end in a blank.
  const countsOf = (line: RecuentoExistencia) => ({
    as: 'recuento' as const,
    what: describe(line),
    sent: null,
    // Goods are counted once a day at a location, whoever enters them.
    entries: [`${countDateText(filter.date)} ${namesOf(line)} ${line.Partida?.Id || ''}`],
    onDone: refresh,
  })

  const describe = (line: RecuentoExistencia) =>
    `${withColon(namesOf(line))} ${formatNumber(line.CantidadRecontada, 6)}`

  /** The ERP would keep a second count beside that of another device. */
  function countedElsewhere(line: RecuentoExistencia, countsNow: RecuentoExistencia[]) {
    // Compares with the lines on the screen, so a count that the user has already seen is told
    // apart from one made since.
    const count = countMadeSince(line, countsNow, listed())
    if (!count) return
    return count.Regularizado
      ? t('warehouse.info.alreadyRegularized')
      : t('warehouse.info.similarCountAlreadyExists')
  }

  /** The search stays for them: on another pallet the next line would look the same. */
  const leftOnPallet = ({ Id, UnidadContenedora: pallet }: CountLine) =>
    groups.value[0]!.items.filter(
      other => pallet?.Id && other.UnidadContenedora?.Id === pallet.Id && other.Id !== Id,
    )

  async function count(line: CountLine, quantity: number) {
    // What is sent, its kind and the stock shown are fixed before the first wait, so a refresh
    // during the operation cannot change what the user confirmed or what the new stock is compared
    // with.
    const sent = countOf(line, quantity, filter)
    const kind = formaRecuento.value === FormaRecuento.Recuento ? COUNT : COUNT_AND_REGULARIZE
    const stockShown = groups.value[0]?.items ?? []
    const done = await erp.operation(
      async steps => {
        // Stock comes first and counts second; the code below relies on that order, down to
        // `now[1]`.
        const readLine = () => Promise.all([readStockOfLine(line, filter), readCountsOfLine(line, filter)])
        const now = await steps.onNow({
          read: () => steps.read(readLine, countReadOptions()),
          // A line that already has a count skips the check for counts made elsewhere, since it is
          // being counted again. The stock is compared in both cases.
          objection: ([stockNow, countsNow]) =>
            (!line.eRec && countedElsewhere(line, countsNow)) ||
            (hasStockChanged(line, stockNow, stockShown) && t('warehouse.info.stockInfoUpdated')),
        })
        // If `onNow` gives nothing, nothing is sent and `done` stays falsy.
        return now && sendCount(steps, sent, now[1], kind)
      },
      { counts: countsOf(sent) },
    )
    if (done) onOutdated(leftOnPallet(line))
  }

  // Books goods from outside the list. There is no stock line to compare with, so only the counts
  // are read again, and the kind is left at its default, a plain count without regularization.
  // Success closes all open lines.
  async function add(line: RecuentoExistencia) {
    const done = await erp.operation(
      async steps => {
        const now = await steps.onNow({
          read: () => steps.read(() => readCountsOfLine(line, filter), countReadOptions()),
          objection: countsNow => countedElsewhere(line, countsNow),
        })
        return now && sendCount(steps, line, now)
      },
      { counts: countsOf(line) },
    )
    if (done) onOutdated([])
    return !!done
  }

  /** Another device may have corrected, regularized or deleted them since. */
  const areAsShown = (steps: ErpSteps, lines: CountLine[]) =>
    steps.onNow<RecuentoExistencia[]>({
      read: () => steps.read(() => readCounts(filter), countReadOptions()),
      shown: lines,
      // Sums up the present state of the shown lines as one text for each status. If one of two
      // counted lines has been regularized since, its text moves to the other label; if it was
      // deleted, it is in neither. Sorting keeps the ERP's order from looking like a change, and
      // null stands for a status without lines.
      judgedBy(counts) {
        const own = counts.filter(({ Id }) => lines.some(line => line.Id === Id))
        const textOf = (isRegularized: boolean) =>
          own
            .filter(({ Regularizado }) => !!Regularizado === isRegularized)
            .map(describe)
            .sort()
            .join(', ') || null
        return {
          [t('warehouse.labels.statusCounted')]: textOf(false),
          [t('warehouse.labels.statusRegularized')]: textOf(true),
        }
      },
    })

  // Copies the lines, so those on the screen keep their own date.
  const dated = (lines: CountLine[]) =>
    lines.map(line => ({ ...line, FechaRecuento: countDateTimeText(filter.date) }))

  async function regularize(lines: CountLine[]) {
    const done = await erp.operation(
      async steps => {
        const counts = await steps.read(() => readCounts(filter), countReadOptions())
        if (!counts) return
        // Once more would undo what has left the stock since.
        const open = lines.flatMap(line => {
          const now = counts.find(({ Id }) => Id === line.Id)
          return now && !now.Regularizado ? { ...line, ...now } : []
        })
        // With nothing left to regularize the operation still counts as done, so the reload below
        // shows why. A failed read returned undefined above and does not reload.
        return (
          !open.length ||
          steps.write(() => callRegularizeCount(dated(open)), {
            preloader: t(REGULARIZE.doing),
            onRefused: refusal => tellRefusal(REGULARIZE.refused, refusal),
          })
        )
      },
      { what: `${t('common.regularize')} · ${namesOfAll(lines)}` },
    )
    if (done) await reload()
  }

  async function remove(lines: CountLine[]) {
    // The first line decides the wording for all of them.
    const { doing, refused, name } = lines[0]?.Regularizado ? DELETIONS.regularization : DELETIONS.count
    const reply = await erp.operation(
      async steps => {
        // The delete is sent only if the lines are confirmed to be as shown; otherwise there is no
        // reply and the method ends without a reload.
        if (!(await areAsShown(steps, lines))) return
        return steps.writeReply(() => callDeleteCount(dated(lines)), { preloader: t(doing) })
      },
      { what: `${t('common.delete')} ${t(name)} · ${namesOfAll(lines)}` },
    )
    if (!reply) return
    // The ERP may answer for each line, so some can be deleted while others are refused, and each
    // gets its own message. The general refusal is told only when there are no such answers, and
    // the reload follows either way.
    const verdicts = reply.respuestasValidacion ?? []
    for (const { valor, mensaje } of verdicts)
      if (valor) BkNotification.Toast(t('warehouse.info.deletedSuccessfully'))
      else BkNotification.Failure(mensaje || t(refused), REFUSAL_MS)
    if (!reply.Valor && !verdicts.length) tellRefusal(refused, reply)
    await reload()
  }

  return { groups, isStale, hasFailed, reload, count, add, regularize, remove }
}
