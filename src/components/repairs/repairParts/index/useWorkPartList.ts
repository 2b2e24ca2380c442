/*
 * Finds the worker of the signed-in user and keeps that worker's parts, for the chosen days and
 * tab, in the shared store. Loads return at once until the lookup has ended; after that they come
 * from mounting, from the page being shown, from a new choice of days or tab, and from the reload
 * of the ERP calls. Each load marks itself with a symbol, and only the newest one may write its
 * reply. The store is emptied when the last open page goes.
 */
import dayjs from 'dayjs'
import { onMounted, onScopeDispose, ref } from 'vue'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { Tabs } from '@/js/enums/externalRepairParts'
import { t } from '@/js/i18n'
import { callFetchWorkerByUsername } from '@/js/services/repairs/lookups'
import { callFetchWorkParts } from '@/js/services/repairs/parts'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { useRepairPartsStore } from '@/js/stores/repairParts'
import { subjectOf } from '../repairCalls'
import { enterpriseGroupId } from '../useRepairParts'
import { usePosition } from './usePosition'

// After a finish a fresh list page is built before the old one goes, and both use one store.
let openPages = 0
/**
 * Shared by all pages, as the store is, so a load of one page also outdates a load of another.
 */
let latestLoad: symbol | undefined

const midnightOf = (date?: Date) => dayjs(date).startOf('day').toDate()

/** The signed-in user's worker and that worker's parts. They load again whenever the page comes to the front. */
export function useWorkPartList() {
  const store = useRepairPartsStore()
  const { leave } = usePage()
  const { position } = usePosition()
  const isLookingUp = ref(true)
  /** Why there is no list. */
  const failure = ref('')
  let isLeft = false

  const erp: ErpCall = useErpCall({
    subject: () => [
      subjectOf('new'),
      ...(store.workParts ?? []).map(part => subjectOf(part.Id_ParteProduccion)),
    ],
    reload: loadWorkParts,
  })

  async function loadWorkParts() {
    const { worker, selectedDate: range } = store
    if (isLeft || isLookingUp.value || !worker || !range) return
    const finished = store.currentTab !== Tabs.PENDING
    const { latitude = 0, longitude = 0 } = position.value ?? {}
    const load = (latestLoad = Symbol())

    store.isLoadingWorkParts = true
    // A list stays, and stays scrolled, while it loads again.
    if (!store.workParts?.length) store.workParts = null
    const reply = await erp.read(
      () =>
        callFetchWorkParts(
          worker.Id,
          range.Init.toISOString(),
          range.End.toISOString(),
          finished,
          latitude,
          longitude,
        ),
      { background: true },
    )
    // A newer load owns the list and the loading flag by now. Without this, a slow reply for the
    // tab just left would replace the list of the new one.
    if (load !== latestLoad) return
    store.isLoadingWorkParts = false
    store.workParts = Array.isArray(reply) ? reply : []
    failure.value = Array.isArray(reply)
      ? ''
      : reply?.Mensaje || t(finished ? 'repairs.list.finishedFailed' : 'repairs.list.pendingFailed')
  }

  async function findWorker() {
    const userName = useAppConfigStore().userLoginData?.UserName
    const idGrupo = enterpriseGroupId()
    if (!userName || !idGrupo) return
    return (await erp.read(() => callFetchWorkerByUsername(userName, idGrupo), { background: true }))?.[0]
  }

  function turnAway() {
    BkNotification.Alert(t('repairs.list.noWorker'), t('common.error'))
    return leave()
  }

  // Without dates both ends are today's midnight; with Init alone, say 5 March 14:30, both are 5
  // March 00:00. The list is set to null so that parts of other days don't stay while the new ones
  // load.
  function chooseDays({ Init, End = Init }: { Init?: Date; End?: Date } = {}) {
    const selectedDate = { Init: midnightOf(Init), End: midnightOf(End) }
    store.$patch({ selectedDate, workParts: null })
    return loadWorkParts()
  }

  function chooseTab(tab: number) {
    if (tab === store.currentTab) return
    store.$patch({ currentTab: tab, workParts: null })
    return loadWorkParts()
  }

  openPages++
  // Loads nothing yet, as isLookingUp is still true. It sets today as the range, without which the
  // load after mounting would return at once.
  void chooseDays()
  onMounted(async () => {
    const found = await findWorker()
    if (found) store.worker = found
    // Must come before the load, which does nothing while this is true.
    isLookingUp.value = false
    if (store.worker) await loadWorkParts()
    else if (!isLeft) await turnAway()
  })
  onPageShown(loadWorkParts)
  onScopeDispose(() => {
    isLeft = true
    if (--openPages) return
    // Replies still on their way no longer match, so they can't fill the emptied store again.
    latestLoad = undefined
    store.$patch({ worker: null, workPositions: null, workParts: null, isLoadingWorkParts: false })
  })

  return { erp, isLookingUp, failure, loadWorkParts, chooseDays, chooseTab }
}
