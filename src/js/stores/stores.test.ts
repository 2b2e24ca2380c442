/*
 * Checks what the stores read from localStorage when they are created, what they write back, and
 * what a reset leaves. The tests share one path: `start` fills the storage and installs new
 * stores, a store is used and changed, and `stored` reads its record again. Writing follows a
 * change only after a tick, so `nextTick` must be awaited before the storage is looked at.
 */
import type { Modulo } from '@tillora/common/entorno'
import type { PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { beforeEach, expect, it } from 'vitest'
import { createApp, nextTick } from 'vue'
import { useAppConfigStore } from './appConfig'
import { useAppOrdersStore } from './appOrders'
import { useCommercialisationStore } from './commercialisation'
import { useResetStore } from './domainStores'
import { useExpeditionsStore } from './expeditions'
import { createStores } from './pinia'
import { useRepairPartsStore } from './repairParts'

const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')

/**
 * The entries must be in the storage before a store is first used, because it takes over its
 * record on creation.
 */
function start(entries: Record<string, unknown> = {}) {
  for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, JSON.stringify(value))
  createApp({}).use(createStores())
}

beforeEach(() => localStorage.clear())

it('merges a stored record into the defaults, and keeps unknown fields through a reset', async () => {
  start({ expeditions: { filtersExpedition: { Matricula: '1234-KLM' }, old: 1 } })
  const store = useExpeditionsStore()
  expect(store.filtersExpedition).toMatchObject({ Matricula: '1234-KLM', Nacionalidad: '' })
  store.$reset()
  await nextTick()
  // A reset puts the default null in place of the stored plate, while `old`, which the state does
  // not define, stays in the record.
  expect(stored('expeditions')).toMatchObject({ filtersExpedition: { Matricula: null }, old: 1 })
})

// A cut-off record, an array and a bare string. The last two are valid JSON, and spreading them
// into the state would leave a key "0", which the last expectation rules out.
it.each(['{"itemAcordeonOpen":', '[4]', '"text"'])('starts from the defaults when the entry is %s', text => {
  localStorage.setItem('expeditions', text)
  start()
  const { $state } = useExpeditionsStore()
  expect($state).toMatchObject({ itemAcordeonOpen: null })
  expect($state).not.toHaveProperty('0')
})

it('keeps nothing of the repair parts, nor of the put-away and picking lists', async () => {
  start({ repairParts: { currentTab: 2 }, commercialisation: { filterText: 'naranja' } })
  expect(useRepairPartsStore().currentTab).toBe(0)
  expect(useCommercialisationStore().filterText).toBe('')
  useRepairPartsStore().currentTab = 1
  useCommercialisationStore().filterText = 'limón'
  await nextTick()
  // With nothing picked the record is still written, as an empty object, which also replaces what
  // `start` had put there.
  expect([stored('repairParts'), stored('commercialisation')]).toEqual([{}, {}])
})

it('keeps the order in hand, and not the list that it was found in', async () => {
  start()
  const store = useAppOrdersStore()
  store.salesOrderListByday = []
  store.actualOrder = { Id: 4801 } as PedidoVenta
  await nextTick()
  expect(stored('appOrders')).toMatchObject({ actualOrder: { Id: 4801 } })
  expect(stored('appOrders')).not.toHaveProperty('salesOrderListByday')
})

// The planner and traceability have only a record here and no store in use, yet their records must
// hold the defaults after `reset.all`.
it('resets the domain stores, also those not used in this run, and leaves the configuration', async () => {
  start({
    appConfig: { userLoginData: { UserName: 'ana' } },
    productionPlanner: { selectedDate: '2024-03-05' },
    traceability: { edicionPaleSinPedido: true },
  })
  useAppConfigStore()
  useAppOrdersStore().estadoPedidoCopiado = true
  const reset = await useResetStore()
  reset.all()
  await nextTick()
  expect(stored('appOrders').estadoPedidoCopiado).toBe(false)
  expect(stored('productionPlanner').selectedDate).toBe(null)
  expect(stored('traceability').edicionPaleSinPedido).toBe(false)
  expect(useAppConfigStore().userLoginData?.UserName).toBe('ana')

  // The configuration has a reset of its own, apart from `reset.all`, and this one does clear the
  // user.
  reset.appConfig?.()
  expect(useAppConfigStore().userLoginData).toBe(null)
})

it('reads the token of an earlier version, and never writes one', async () => {
  start({ appConfig: { accessTokenERP: 'secret' } })
  expect(useAppConfigStore().getAccessTokenERP).toBe('secret')
  useAppConfigStore().loginNeeded = false
  await nextTick()
  expect(stored('appConfig').loginNeeded).toBe(false)
  // The raw text is searched, so the token may not turn up under another field name either.
  expect(localStorage.getItem('appConfig')).not.toContain('secret')
})

it('lists the modules that hold something, and their processes in order', () => {
  const modulo = (Id: number, ids: number[], SubModulos?: Modulo[]): Modulo => ({
    Id,
    Nombre: '',
    Procesos: ids.map(Id => ({ Id, Nombre: '', Formulario: '' })),
    SubModulos,
  })
  start()
  const store = useAppConfigStore()
  store.userAccesivility = [
    modulo(1, [11], [modulo(4, [12, 11])]),
    modulo(2, []),
    modulo(3, [], [modulo(5, [])]),
  ]
  // Module 2 has neither processes nor submodules and drops out, while 3 stays for its submodule
  // 5, although that one is empty. Submodule ids are not listed.
  expect(store.availableModuleIds).toEqual([1, 3])
  // A module's own processes come before those of its submodules, and the repeated 11 is kept: 11
  // from module 1, then 12 and 11 from 4.
  expect(store.availableProcessIds).toEqual([11, 12, 11])
  store.userAccesivility = null
  expect([...store.availableModuleIds, ...store.availableProcessIds]).toEqual([])
})
