/*
 * Pins down the exact output of the formatting and tracing helpers, edge cases included. The
 * formatting tests compare returned values; the tracing test collects what reaches the console
 * while it switches the mocked build flag.
 */
import { expect, it, vi } from 'vitest'
import { ObtenerCadenaIds } from './BKCommonSupport'
import soporteFechaYHora, { BkDateTimeSupport, BkStringSupport } from './BKConversionSupport'
import { Log, LogError } from './BKDebuggingSupport'
import { EliminarCaracteresContenidosEnUnaCadena, TextoLogitudMaxima } from './BkChainSupport'

/**
 * Hoisted, since Vitest lifts the mock above the imports and needs this object by then. The
 * tracing test changes the flag on this same object.
 */
const build = vi.hoisted(() => ({ IS_DEVELOPMENT: false }))
vi.mock('./constants', () => build)

it('joins ids as the ERP takes them', () => {
  const lists = [[], [7], [7, 12, 30]].map(ids => ids.map(Id => ({ Id })))
  // A single id comes back as the number 7, not as text.
  expect(lists.map(ObtenerCadenaIds)).toEqual(['', 7, '7,12,30'])
})

it('cuts texts, the two ways differing exactly at the limit', () => {
  // The word has six characters: a limit of 5 leaves two before the dots, and a limit of 6 leaves
  // it whole here but cuts it below.
  expect([5, 6, 7].map(max => TextoLogitudMaxima('Tomate', max))).toEqual(['To...', 'Tomate', 'Tomate'])
  expect([5, 6, 7].map(max => BkStringSupport.TextMaximumLength('Tomate', max))).toEqual([
    'To...',
    'Tom...',
    'Tomate',
  ])
  expect(EliminarCaracteresContenidosEnUnaCadena('1.234.5', '.')).toBe('12345')
})

it('writes durations and times', () => {
  expect([59.9, 60, 61].map(BkDateTimeSupport.GetHoursAndMinutes)).toEqual(['59m', '1h 0m', '1h 1m'])
  const { obtenerHorasYMinutos, obtenerHHMMSS, ObtenerDiaMesAno } = soporteFechaYHora
  const texts = [obtenerHorasYMinutos, obtenerHHMMSS, ObtenerDiaMesAno].map(write =>
    write('1990-08-05T09:01:05'),
  )
  expect(texts).toEqual(['9:01', '9:1:5', '5/8/1990'])
})

it('traces only in a development build', () => {
  const lines: unknown[] = []
  for (const level of ['log', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(line => lines.push(line))
  // The first round must add nothing: the three expected lines all come from the second.
  for (const isDevelopment of [false, true]) {
    build.IS_DEVELOPMENT = isDevelopment
    Log({ $options: { name: 'FrmPalletizingHome' } }, 'bound Iniciar')
    Log({ $options: { __name: 'FrmPicking' } }, 'open')
    LogError({ name: 'Lector' }, 'Leer', 'sin cámara')
  }
  expect(lines).toEqual(['FrmPalletizingHome-->Iniciar', 'FrmPicking-->open', 'Lector-->Leer-->sin cámara'])
})
