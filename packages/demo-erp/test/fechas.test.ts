import { createDatos } from '@tillora/demo-erp/data'
import { ahora } from '@tillora/demo-erp/packing/fechas'
import { afterEach, expect, it, vi } from 'vitest'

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
    expect(hechos.filter(fecha => fecha < '2026-03-10' || fecha > ahora())).toEqual([])
  },
)
