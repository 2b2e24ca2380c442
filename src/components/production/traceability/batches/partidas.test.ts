/*
 * Pins how packed kilos are added up for one batch: what is truncated, which goods count and which
 * sign the balance has.
 */
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { PartidaEnPuntoDevolcado } from '@tillora/common/traceability/partida'
import { expect, it } from 'vitest'
import { partidaKilos } from './partidas'

/**
 * The fractions are there to tell truncating from rounding: 1500.9 must give 1500 and 800.7 must
 * give 800.
 */
const partida = {
  Partida: { Id: 1 },
  PesoVolcado: 1500.9,
  CantidadConfeccionada: 800.7,
} as PartidaEnPuntoDevolcado
const mercancia = (Id: number, CantidadKilos: number, MovimientoDeRetrabajo = false) =>
  ({ Partida: { Id }, CantidadKilos, MovimientoDeRetrabajo }) as MercanciaIncluidaEnPale

it.each([
  ['without goods on the device', [], 800, -700],
  ['with the whole kilos of each record', [mercancia(1, 100.6), mercancia(1, 100.6)], 1000, -500],
  ['without other batches or reworked goods', [mercancia(2, 30), mercancia(1, 50, true)], 800, -700],
  ['past what was dumped', [mercancia(1, 750)], 1550, 50],
])('counts the kilos of a batch %s', (_, registros, envasados, balance) => {
  // Two records of 100.6 add 100 each, so 800 becomes 1000; truncating only the final sum would
  // give 1001.
  expect(partidaKilos(partida, registros)).toEqual({ volcados: 1500, envasados, balance })
})
