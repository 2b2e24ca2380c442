/*
 * Checks both conversions between containers and kilos, and the order in which the weight of a
 * container is looked up.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import { expect, it } from 'vitest'
import { envasesOf, kilosOf, ObtenerPesoPorEnvaseYProducto, type Envase } from './envaseKilos'

// 120 / 12.5 is 9.6, which holds 9 whole containers.
it.each([
  [33.9, 11.3, 3],
  [39.9, 5.7, 7],
  [120, 12.5, 9],
  [10, 0, undefined],
  [10, null, undefined],
  [10, NaN, undefined],
  [10, Infinity, undefined],
])('%s kg at %s kg each are %s containers', (kilos, peso, envases) => {
  expect(envasesOf(kilos, peso)).toBe(envases)
})

// 0 times Infinity would be NaN, so the weight is tested before it is multiplied.
it.each([
  [3, 11.3, 33.9],
  [1, 100 / 3, 33.33],
  [3, null, undefined],
  [3, NaN, undefined],
  [0, Infinity, undefined],
])('%s containers of %s kg weigh %s', (envases, peso, kilos) => {
  expect(kilosOf(envases, peso)).toBe(kilos)
})

/**
 * The entry with 99 has container 2 but another product, so it would surface if the product were
 * not compared.
 */
const masterLists = {
  cantidadesNormalizadasPorEnvaseYProducto: [
    { Envase: { Id: 1 } as Articulo, Articulo: { Id: 7 } as Articulo, Cantidad: 12.5 },
    { Envase: { Id: 2 } as Articulo, Articulo: { Id: 8 } as Articulo, Cantidad: 99 },
  ],
  articulosDeTipoEnvase: [
    { Id: 2, CantidadKilosPorEnvase: 20 },
    { Id: 3, CantidadKilosPorEnvase: 0 },
  ],
}

// An own weight of 0 stands, while an empty string passes on to the stored article. A stored 0
// ends as 1.
it.each<[string, Envase, number]>([
  ['the normalised quantity of the pair', { Id: 1, CantidadKilosPorEnvase: 11 }, 12.5],
  ["else the container's own", { Id: 2, CantidadKilosPorEnvase: 11 }, 11],
  ['even when that is 0', { Id: 2, CantidadKilosPorEnvase: 0 }, 0],
  ['else that of the stored article', { Id: 2, CantidadKilosPorEnvase: '' }, 20],
  ['else 1', { Id: 3 }, 1],
])('a container weighs %s', (_, envase, kilos) => {
  expect(ObtenerPesoPorEnvaseYProducto(envase, { Id: 7 }, masterLists)).toBe(kilos)
})
