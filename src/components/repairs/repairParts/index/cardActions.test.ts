/*
 * Checks which buttons a card offers in each state, alone and beside a travel that is under way.
 * Each case builds a list of parts, looks for the running travel in that whole list and compares
 * the buttons of every part in list order. The states come from parameters that are filled again
 * before each test, so the last test can empty them without harm to the others.
 */
import type { WorkPartItem } from '@tillora/common/reparaciones'
import { useParamRef } from '@tillora/params'
import { beforeEach, expect, it } from 'vitest'
import { cardActionsOf, runningRouteOf } from './cardActions'

const STATES = {
  EstadoDefectoPartesReparacionCalle: 'street',
  EstadoDefectoPartesReparacion: 'workshop',
  EstadoParteReapracionInicioDesplazamiento: 'route',
  EstadoParteReparacionEnCliente: 'started',
  EstadoValoracionDefectoParteReparacion: 'valued',
} as const
const names = Object.keys(STATES) as (keyof typeof STATES)[]

let lastId = 0
/**
 * The id grows with each call, so no two parts share one. canStart depends on that: in the second
 * case both travels have a worker, but only the first is the running one, so the other gets
 * 'pauseRoute' without 'startPart'.
 */
const part = (code: string | null, active = 0, rest?: Partial<WorkPartItem>) =>
  ({
    Id_ParteProduccion: ++lastId,
    Codigo_ParteProduccionEstado: code,
    FechaFinalizacionOrden: null,
    TrabajosEnDomicilio: code === 'workshop' ? 0 : 1,
    NumeroTrabajadoresActivos: active,
    TieneIntervencionActiva: active ? 1 : 0,
    ...rest,
  }) as WorkPartItem

const buttonsOf = (parts: WorkPartItem[]) =>
  parts.map(one => cardActionsOf(one, runningRouteOf(parts)).join(' '))

beforeEach(() => names.forEach(name => (useParamRef(name).value = STATES[name])))

it.each<[string, WorkPartItem[], string[]]>([
  [
    'each state has its buttons',
    [part('street'), part('workshop'), part('started'), part('valued'), part('other')],
    ['startRoute', 'startPart', 'access', 'access', ''],
  ],
  [
    'a running travel blocks the starts of the others',
    [part('street'), part('workshop'), part('route', 1), part('route', 1), part('started')],
    ['', '', 'pauseRoute startPart', 'pauseRoute', 'access'],
  ],
  [
    'only the first travel of the list counts',
    [part('route'), part('route', 2), part('street'), part('workshop')],
    ['resumeRoute', 'pauseRoute startPart', 'startRoute', 'startPart'],
  ],
  [
    'a finished part can only be opened',
    [
      part('street', 0, { FechaFinalizacionOrden: '2025-03-05' }),
      part('x', 0, { FechaFinalizacionOrden: undefined }),
    ],
    ['access', 'access'],
  ],
])('%s', (_, parts, buttons) => expect(buttonsOf(parts)).toEqual(buttons))

it('matches nothing with a parameter that has no value, not even a part without a state', () => {
  // A part without a state has the code null, the same as these parameters, so a plain comparison
  // would match the two.
  for (const name of names) useParamRef(name).value = null
  expect(buttonsOf([part('street'), part(null)])).toEqual(['', ''])
})
