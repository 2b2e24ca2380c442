/*
 * Creates the demo data under a set clock, to check that its times suit any hour of the day.
 */
import { createDatos } from '@tillora/demo-erp/data'
import { ahora } from '@tillora/demo-erp/packing/fechas'
import { volcadosDeLinea } from '@tillora/demo-erp/packing/volcados'
import { afterEach, expect, it, vi } from 'vitest'

// Gives the real clock back, so a set time does not leak into the next test.
afterEach(() => void vi.useRealTimers())

it.each(['00:10', '05:30', '23:40'])(
  'has done its work today when it starts at %s',
  { timeout: 20_000 },
  hora => {
    vi.setSystemTime(`2026-03-10T${hora}:00`)
    const { registrosKilos, volcados, cajas } = createDatos('demo')
    const hechos = [
      ...registrosKilos.map(({ FechaInicioProduccion }) => FechaInicioProduccion),
      ...volcados.map(({ FechaInicio }) => FechaInicio),
      ...cajas.map(({ Fecha }) => Fecha),
    ]
    // The dates are text that sorts by time, so plain comparison finds those before today or still
    // to come.
    expect(hechos.filter(fecha => fecha < '2026-03-10' || fecha > ahora())).toEqual([])
  },
)

// Five seconds into the day, dumps can share a second; their Id then decides.
it('keeps the order of its dumps when it starts right after midnight', { timeout: 20_000 }, () => {
  vi.setSystemTime('2026-03-10T00:00:05')
  const dumped = volcadosDeLinea(createDatos('demo'), 6).map(({ idPartida }) => idPartida)
  expect(dumped).toEqual([192, 192, 193, 194])
})
