/*
 * Runs the expedition list: it holds the day and the filters, starts the searches and decides when
 * the list has to be loaded again. Filters are edited in a local copy and reach the store once the
 * user has applied them. Every full search goes through search, which loads pending and in-process
 * orders at once and finished ones only when they are wanted. A new day, new loading orders or
 * another centre also lead to a search, the last two only while the page is active.
 */
import { useParamRef } from '@tillora/params'
import { computed, onMounted, ref, shallowReactive, watch } from 'vue'
import { openWrites, type ErpCall } from '@/composables/useErpCall'
import { isDayOver, useNewDay } from '@/composables/useNewDay'
import { usePage } from '@/js/common/pageStack'
import { noExpeditionFilters, useExpeditionsStore } from '@/js/stores/expeditions'
import { formatDayToISO, toDate } from '@/js/utils/date'
import { centro } from '../ordenCarga'
import { nacionalidadOf, requestOf, summaryOf, TODOS } from './expeditionFilters'
import { useExpeditionGroups, type ExpeditionGroup } from './useExpeditionGroups'

/** `showDay` puts a day, or none, into the date field. Coming back from an order keeps the day, unless that is over. */
export function useExpeditionList(
  erp: ErpCall,
  showDay: (day: string | null) => void,
  isComingBack: boolean,
) {
  const { isActive } = usePage()
  const store = useExpeditionsStore()
  const pais = useParamRef('PaisTipoExpedicionNacional')
  const groups = useExpeditionGroups(erp)
  const day = ref('')
  const filters = shallowReactive({ ...store.filtersExpedition, Nacionalidad: '' })
  const nationality = ref(TODOS)
  const toldFilters = ref<string[]>([])
  const isAnyDay = ref(false)
  // Turns true at the first apply. From then on the watcher below stores each change of a filter
  // by itself.
  let isStored = false

  function setDay(date: Date, isDateChosen = false) {
    day.value = formatDayToISO(date)
    Object.assign(store, { dateFilterExpedition: day.value, isDateChosen })
  }
  const listed = store.dateFilterExpedition
  // On coming back, a day that the user picked is kept even when it is past; one that was merely
  // today's is kept until it is over.
  if (isComingBack && listed && (store.isDateChosen || !isDayOver(toDate(listed)))) day.value = listed
  else setDay(new Date())

  // Has to run synchronously: apply copies the filters right after reset changes the nationality,
  // and would otherwise store and send the old value.
  watch(nationality, choice => (filters.Nacionalidad = nacionalidadOf(choice, pais.value)), { flush: 'sync' })
  watch(filters, () => isStored && (store.filtersExpedition = { ...filters }))

  /** One group alone only adds to them: the others still go by what they name. */
  function load(group: ExpeditionGroup) {
    // The set keeps a filter from being named twice when a group is loaded again with the same
    // filters.
    toldFilters.value = [...new Set([...toldFilters.value, ...summaryOf(filters, nationality.value)])]
    return groups.load(group, requestOf(filters, day.value))
  }

  /** The finished loads are many and seldom wanted, so they wait for a tap. */
  function search(withFinished: boolean) {
    toldFilters.value = []
    if (withFinished) void load(groups.finished)
    else groups.outdate(groups.finished)
    void load(groups.pending)
    void load(groups.inProcess)
  }

  function searchAndShow(withFinished = false) {
    // A chosen order is searched on any day, so the date field is emptied while `day` keeps its
    // value for later.
    isAnyDay.value = !!filters.Orden
    showDay(isAnyDay.value ? null : day.value)
    search(withFinished || store.itemAcordeonOpen === 0)
  }

  function apply() {
    isStored = true
    store.filtersExpedition = { ...filters }
    searchAndShow()
  }

  function reset() {
    nationality.value = TODOS
    Object.assign(filters, noExpeditionFilters())
    setDay(new Date())
    apply()
  }

  useNewDay(
    today => {
      // A day picked by the user stays when midnight passes.
      if (store.isDateChosen) return
      setDay(today)
      searchAndShow()
    },
    { shown: toDate(day.value) },
  )

  function changeDay(date: Date, isChosen: boolean, isFinishedOpen: boolean) {
    setDay(date, isChosen)
    search(isFinishedOpen)
  }

  function tapGroup(index: number) {
    store.itemAcordeonOpen = index
    // Only the finished group can be waiting for its first load. After a failed load it is no
    // longer out of date, so a tap does not repeat the request; retry does.
    if (groups.all[index] === groups.finished && groups.finished.isOutOfDate) void load(groups.finished)
  }

  /** An order may have been created when this changes, also without a reply. */
  const newOrders = computed(() =>
    openWrites('ordenCarga', 'ordenCarga:new')
      .map(({ stage }) => stage)
      .join(),
  )
  // Remembers a change that happens while another page is on top, until this one is active again.
  const isOutOfDate = ref(false)
  // The centre may have been changed on another tablet.
  watch([newOrders, () => centro()?.Id], () => (isOutOfDate.value = true))
  // Watches both, as either may come last. Clearing the flag before the search triggers this once
  // more, and that run ends at the check.
  watch([isOutOfDate, isActive], () => {
    if (!isOutOfDate.value || !isActive.value) return
    isOutOfDate.value = false
    searchAndShow()
  })

  const retry = () => Promise.all(groups.all.filter(({ failure }) => failure).map(load))

  // A chosen order may be in any state, so the finished loads are searched as well.
  onMounted(() => searchAndShow(!!filters.Orden))

  // Read once, so later taps do not alter what the page was opened with.
  const openedAtStart = store.itemAcordeonOpen
  return {
    groups,
    openedAtStart,
    day,
    filters,
    nationality,
    summary: computed(() => toldFilters.value.join(', ')),
    isAnyDay,
    apply,
    reset,
    changeDay,
    tapGroup,
    retry,
  }
}
