/*
 * Checks that a taken sale is put back over each newly loaded environment until it is forgotten.
 */
import type { Entorno, Venta } from '@tillora/common/entorno'
import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { entorno } from '@/js/stores/entorno'
import { forgetVenta, keepVenta, takeVenta } from './venta'

const entornoOf = (Id: number) => ({ EntornoDeTrabajo: { Venta: { Id }, Almacen: { Id } } }) as Entorno

it('the sale of the auction outlasts an environment that is loaded for another page', () => {
  setActivePinia(createPinia())
  const store = useAppConfigStore()
  store.userEnviroment = entornoOf(1)
  // Takes the place of a page, since the watcher needs a scope that can be stopped.
  const page = effectScope()
  page.run(keepVenta)
  takeVenta({ Id: 2 } as Venta)
  store.userEnviroment = entornoOf(3)
  // The store is that of the new environment: just the taken fields are written over it. No tick
  // is awaited, as the watcher is synchronous.
  expect(entorno()).toMatchObject({ Venta: { Id: 2 }, Almacen: { Id: 3 } })

  forgetVenta()
  store.userEnviroment = entornoOf(4)
  expect(entorno()?.Venta?.Id).toBe(4)
  page.stop()
})
