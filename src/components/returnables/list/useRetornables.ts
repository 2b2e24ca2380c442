/*
 * Reads the orders and movements of the filtered day together, holds them as one flat list and
 * opens the editor on a record. Changing the filters does not touch the list: that waits for
 * `load`, which `chooseDay` calls by itself only when the day has moved on without a choice. Each
 * successful load replaces `records` and `listedBy` together, so that the editor can ask for a
 * stored record in the way that found it.
 */
import type { Retornable } from '@tillora/common/sales/retornables'
import { onMounted, ref, shallowReactive, shallowRef } from 'vue'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callMovimientosRetornables, callPedidosRetornables } from '@/js/services/returnables/lookups'
import { isSameDay } from '@/js/utils/date'
import { allOf, RETURNABLE_PATHS, subjectOf, type Recharge } from '../retornable'
import { askedBy } from '../retornableLookups'

/** One day's orders and movements. */
export function useRetornables(recharge?: Recharge) {
  const { stack } = usePage()
  // A copy, so that changes here do not reach the object that was passed in.
  const filters = shallowReactive({ ...(recharge ?? allOf(new Date())) })
  const records = shallowRef<Retornable[]>()
  const hasFailed = ref(false)
  /** What `records` were asked for with: the filters may have changed since. */
  let listedBy: Recharge | undefined

  const erp: ErpCall = useErpCall({
    subject: () => ['cuentaRetornable:all', ...(records.value ?? []).map(subjectOf)],
    reload: () => load(false),
  })

  async function load(preloader: string | false = t('returnables.loadingList')) {
    // Copied before the read, as the filters may change while it runs.
    const wanted = { ...filters }
    const asked = askedBy(wanted)
    hasFailed.value = false
    const groups = await erp.read(
      () => Promise.all([callPedidosRetornables(...asked), callMovimientosRetornables(...asked)]),
      {
        preloader,
        latest: 'list',
        tellFailure: () => (hasFailed.value = true),
      },
    )
    // The earlier list stays, still paired with its own `listedBy`.
    if (!groups) return
    records.value = groups.flat()
    listedBy = wanted
  }
  onMounted(() => load())

  let isDayChosen = false
  /** A choice waits for the search, but nobody makes one at midnight. */
  function chooseDay(day: Date | null, isChosen: boolean) {
    if (!day) return
    // Compared before `filters.date` is overwritten. With the 3rd shown and never chosen, an
    // unchosen 4th loads at once; after a choice it does not.
    const hasDayEnded = !isDayChosen && !isChosen && !isSameDay(day, filters.date)
    isDayChosen = isChosen
    filters.date = day
    if (hasDayEnded) void load()
  }

  return {
    filters,
    records,
    hasFailed,
    // Wrapped so that an argument from the caller, such as a click event, is not taken for the
    // preloader.
    load: () => load(),
    chooseDay,
    resetFilters: () => void Object.assign(filters, allOf(new Date())),
    edit: (mainData: Retornable) =>
      stack.open(RETURNABLE_PATHS.editor, {
        mainData,
        rechargue: filters,
        listedBy: mainData.Id ? listedBy : undefined,
      }),
  }
}
