/*
 * Checks how the traceability store lasts through a restart, which a second `start` imitates: it
 * makes a new app and new stores, so that only localStorage links the two. Master lists get tests
 * of their own, because they are stored apart from the selections and are not reactive inside.
 */
import type { PuntoPaletizado, UsuarioLineaProduccion } from '@tillora/common/traceability/linea'
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, isReactive, nextTick } from 'vue'
import { useResetStore } from './domainStores'
import { masterList } from './masterLists'
import { createStores } from './pinia'
import { useTraceabilityStore } from './traceability'

function start() {
  createApp({}).use(createStores())
  return useTraceabilityStore()
}

beforeEach(() => localStorage.clear())

const playa = { Id: 1, Codigo: 'PL', Nombre: 'Playa "norte"' }

it('keeps lists, selections and changes inside them through a restart, until the logout', async () => {
  const store = start()
  store.ubicacionesAlmacen = masterList([playa])
  store.puntoDePaletizadoSeleccionado = { Id: 11 } as PuntoPaletizado
  await nextTick()
  // A change inside a selection, not a new assignment, must be saved as well.
  store.puntoDePaletizadoSeleccionado.UbicacionPalesProducidos = playa
  await nextTick()

  const restarted = start()
  expect(restarted.$state).toEqual(store.$state)
  expect(isReactive(restarted.ubicacionesAlmacen)).toBe(false)

  const reset = await useResetStore()
  reset.all()
  await nextTick()
  // After the logout a further restart finds only null and false, so no list has come back from
  // its separate entry.
  expect(Object.values(start().$state).filter(Boolean)).toEqual([])
})

it('does not look at the rows of a master list when a selection changes', async () => {
  const store = start()
  const readName = vi.fn(() => 'Playa')
  // The getter stands in for a row's name and counts its reads. Saving the list itself reads it,
  // hence the `mockClear` before the selection changes.
  store.ubicacionesAlmacen = masterList([Object.defineProperty({ ...playa }, 'Nombre', { get: readName })])
  await nextTick()
  readName.mockClear()

  store.edicionPaleSinPedido = true
  await nextTick()
  expect(localStorage.getItem('traceability')).toContain('"edicionPaleSinPedido":true')
  expect(localStorage.getItem('traceability')).not.toContain('Playa')
  expect(readName).not.toHaveBeenCalled()
})

it("takes over the lists that an earlier version kept in the store's own record", async () => {
  localStorage.setItem('traceability', JSON.stringify({ ubicacionesAlmacen: [playa] }))
  const store = start()
  expect(isReactive(store.ubicacionesAlmacen)).toBe(false)
  store.edicionPaleSinPedido = true
  await nextTick()
  // The list survives although the changed selection has rewritten the record it came from.
  expect(start().ubicacionesAlmacen).toEqual([playa])
})

it("gives the user's lines and the first row that is truly the default", () => {
  const store = start()
  expect([store.getLineasProduccion, store.getUsuarioLineaProduccionDefecto]).toEqual([[], null])
  // Row 1 has no line and a 1 that is merely truthy, so it counts for neither getter. Rows 2 and 3
  // are both marked as default, and the first wins.
  store.usuarioLineasProduccion = [
    { Id: 1, LineaProduccion: null, LineaPorDefecto: 1 },
    { Id: 2, LineaProduccion: { Id: 20 }, LineaPorDefecto: true },
    { Id: 3, LineaProduccion: { Id: 30 }, LineaPorDefecto: true },
  ] as UsuarioLineaProduccion[]
  expect(store.getLineasProduccion).toEqual([{ Id: 20 }, { Id: 30 }])
  expect(store.getUsuarioLineaProduccionDefecto?.Id).toBe(2)
})
