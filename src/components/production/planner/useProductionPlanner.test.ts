import type { Planification } from '@tillora/common/production/planificador'
import type { Respuesta } from '@tillora/common/respuesta'
import { beforeEach, expect, it, vi } from 'vitest'
import { at, line, order } from '@/js/productionPlanner/samples'
import { planificationsOf } from '@/js/productionPlanner/views'
import { fakeErp } from '@/js/services/fakeErp'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { divideOrder } from './planning/planificationParts'
import { useProductionPlanner } from './useProductionPlanner'

vi.mock('@/js/utils/log')

const erp = fakeErp()
let store: ReturnType<typeof useProductionPlannerStore>
/**
 * The resolvers of the open requests, in the order of sending, so `replies[1]` answers the second
 * request.
 */
let replies: ((reply: Planification[] | Respuesta | 'no list') => void)[]

beforeEach(() => {
  store = useProductionPlannerStore()
  store.selectedWarehouse = { Id: 1, Codigo: '', Nombre: '' }
  store.selectedDate = new Date(2024, 4, 6).toISOString()
  store.unfilteredLinesPlanifications = [line(4, [order(1)]), line(9)]
  replies = []
  erp.answer = () => new Promise(reply => replies.push(reply))
})

const sent = (count: number) => vi.waitFor(() => expect(replies).toHaveLength(count))
const cards = () => store.unfilteredLinesPlanifications.map(one => planificationsOf(one).map(({ Id }) => Id))
const pendingIds = () => store.filteredPendingPlanifications.map(({ Id }) => Id)

it('keeps the latest request of each line, whichever reply comes last', async () => {
  const planner = useProductionPlanner()
  const both = planner.fetchLinesPlanifications([4, 9, 4])
  const one = planner.fetchLinesPlanifications([4])
  await sent(2)
  expect(erp.requests.map(({ query }) => query.idsLineasProduccion)).toEqual(['4,9', '4'])

  replies[1]!([order(2, at(42)), order(6, at(47))])
  await one
  // The older request is still open, so the loading state must not end with the newer one.
  expect(store.isLoadingPlanifications).toBe(true)
  replies[0]!([order(1, at(41)), order(3, at(91))])
  await both
  expect(cards()).toEqual([[2], [3]])
  expect(store.productionLinesPlanificationsNum).toEqual({ 4: 1, 9: 1 })
  expect(store.isLoadingPlanifications).toBe(false)
})

it('loses and doubles no divided pallets, and knows when its lists are out of date', async () => {
  const planner = useProductionPlanner()
  store.unfilteredPendingPlanifications = [order(7)]
  store.dividedPendingPlanifications = [order(8)]

  const failing = planner.reloadPendingAndLines([4])
  await sent(2)
  expect(erp.requests[0]?.query).toEqual({
    fechaInicio: '06/05/2024 06:00',
    fechaFin: '07/05/2024 05:59',
    idAlmacen: '1',
  })
  // A reply that is no list counts as a failure: the columns keep their cards and are marked as
  // out of date.
  for (const reply of replies) reply('no list')
  await failing
  expect([pendingIds(), cards()]).toEqual([
    [7, 8],
    [[1], []],
  ])
  expect([store.isPendingOutdated, store.isLineOutdated[4]]).toEqual([true, true])

  const loading = planner.fetchPendingPlanifications()
  await sent(3)
  // Divided while the request is under way. The reply lists only order 7, so neither divided card
  // may stay beside it.
  store.dividedPendingPlanifications = [order(8), order(9)]
  replies[2]!([order(7)])
  await loading
  expect([pendingIds(), store.isPendingOutdated]).toEqual([[7], false])
})

it('takes a refusal to list the planifications for none', async () => {
  const planner = useProductionPlanner()
  store.unfilteredPendingPlanifications = [order(7)]
  const loading = planner.reloadPendingAndLines([4])
  await sent(2)
  // A refusal is an answer, unlike the failure above: both columns are emptied, and count as up to
  // date.
  for (const reply of replies) reply({ Valor: false, Mensaje: 'No hay planificaciones.' })
  await loading
  expect([pendingIds(), cards()]).toEqual([[], [[], []]])
  expect([store.isPendingOutdated, store.isLineOutdated[4]]).toEqual([false, false])
})

it('keeps a division after a refusal, but only while all its pallets are pending', async () => {
  const { fetchPendingPlanifications, reloadColumns } = useProductionPlanner()
  async function loaded(loading: Promise<unknown>, pallets: number) {
    // Taking the resolver out leaves the list empty, so each load in this test can wait for
    // exactly one request.
    await sent(1)
    replies.pop()!([order(7, { CantidadPalet: pallets })])
    await loading
    return store.filteredPendingPlanifications.map(({ CantidadPalet }) => CantidadPalet)
  }
  const afterRefusal = (pallets: number) => loaded(reloadColumns({ keepsChoices: true }), pallets)

  await loaded(fetchPendingPlanifications(), 5)
  // Divides the 5 pallets into 3 that stay and 2 in the divided list.
  Object.assign(store, divideOrder(store, store.unfilteredPendingPlanifications[0]!, 2))
  expect(await afterRefusal(5)).toEqual([3, 2])
  store.dividedPendingPlanifications = [] // As when a proposal is confirmed, which the ERP then refuses.
  expect(await afterRefusal(5)).toEqual([5])

  Object.assign(store, divideOrder(store, store.unfilteredPendingPlanifications[0]!, 2))
  // The parts add up to 5 but only 4 are pending, so the division is given up and the order stands
  // whole.
  expect(await afterRefusal(4)).toEqual([4])
  Object.assign(store, divideOrder(store, store.unfilteredPendingPlanifications[0]!, 2))
  // Without `keepsChoices` a division does not outlast the reload.
  expect(await loaded(reloadColumns(), 4)).toEqual([4])
})
