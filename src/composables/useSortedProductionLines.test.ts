/*
 * Sorts three palletizing points by each setting in turn and compares the resulting order of their
 * ids.
 */
import { useSettingRef } from '@tillora/settings'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { useSortedProductionLines } from './useSortedProductionLines'

it("follows the setting, and leaves the store's own order alone", () => {
  setActivePinia(createPinia())
  const PuntosDePaletizado = [
    { Id: 3, Codigo: 'P10', Nombre: 'Álamo' },
    { Id: 1, Codigo: 'p9', Nombre: 'Zarza' },
    { Id: 2, Codigo: 'P2', Nombre: 'brezo' },
  ]
  useTraceabilityStore().usuarioLineasProduccion = [{ LineaProduccion: { PuntosDePaletizado } } as never]
  const { sortedProductionLines } = useSortedProductionLines()

  const orders = ['Id', 'Codigo', 'Nombre', ''].map(campo => {
    useSettingRef('PuntosPaletizado.CampoOrdenacionPuntosPaletizado').value = campo as never
    return sortedProductionLines.value[0]?.PuntosDePaletizado?.map(({ Id }) => Id).join('')
  })
  // By `Codigo`, P2, p9, P10 gives 213; by `Nombre`, Álamo, brezo, Zarza gives 321. The empty
  // setting comes last: it expects the stored 312, which sorting in place would have changed.
  expect(orders).toEqual(['123', '213', '321', '312'])
})
