/*
 * Runs the reading queue in bare effect scopes, without a component, to pin down when a reading
 * starts and when it waits. Handlers push their code into an array as they start, and several
 * return promises that stay open, so the array shows whose turn has come. Where elapsed time
 * decides, fake timers move `Date.now()` along with the queue's one-second interval.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { createStores } from '@/js/stores/pinia'
import { refuseReading } from './refuseReading'
import { useReadingQueue } from './useReadingQueue'

// The automatic mock records its calls, which the test of a left screen compares.
vi.mock('./refuseReading')
vi.mock('@/js/utils/log')
beforeEach(() => void createApp({}).use(createStores()))

it('does not take an open question for a slow reply', async () => {
  vi.useFakeTimers()
  const { inTurn } = effectScope().run(() => useReadingQueue())!
  const read: string[] = []
  // With no ERP call open, each tick sets `busySince` to now. At 30 seconds the wait still counts
  // as zero, so 'next' is held.
  inTurn(() => new Promise(() => {}))('asks')
  await vi.advanceTimersByTimeAsync(30_000)
  inTurn(codigo => read.push(codigo))('next')
  expect(read).toEqual([])
  vi.useRealTimers()
})

it('goes on in order after a handler fails, and refuses what still waits when the screen is left', async () => {
  const scope = effectScope()
  const { inTurn, pending } = scope.run(useReadingQueue)!
  const started: string[] = []
  const readBox = inTurn(codigo => Promise.reject(started.push(codigo)))
  const readLabel = inTurn(codigo => new Promise(() => started.push(codigo)))

  readBox('box 1')
  for (const codigo of ['label 1', 'label 2']) readLabel(codigo)
  readBox('box 2')
  expect(started).toEqual(['box 1'])

  // The rejection is handled asynchronously: box 1 leaves the queue of four, and label 1 starts
  // but never ends.
  await vi.waitFor(() => expect(pending.value).toBe(3))
  expect(started).toEqual(['box 1', 'label 1'])
  // Label 1 is in hand, so only the two without a `busySince` are refused, joined in one call.
  scope.stop()
  expect(vi.mocked(refuseReading).mock.calls).toEqual([['box 1'], ['label 2, box 2']])
})

it('gets past a request that hangs', async () => {
  vi.useFakeTimers()
  const { inTurn } = effectScope().run(useReadingQueue)!
  const read: string[] = []
  const hanging = () => useErpCall().read(() => new Promise(() => {}), { preloader: false, tellFailure() {} })
  inTurn(hanging)('box 1')
  inTurn(codigo => read.push(codigo))('box 2')
  // At the ninth tick 9000 is still below `PATIENCE_MS`; at the tenth the limit is reached and box
  // 2 starts.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(read).toEqual(['box 2'])
  vi.useRealTimers()
})

it('sends the next reading while a slow one runs on', async () => {
  vi.useFakeTimers()
  const scope = effectScope()
  const erp = scope.run(() => useErpCall({ subject: 'ordenCarga:1' }))!
  const { inTurn } = scope.run(() => useReadingQueue(erp))!
  const sent: string[] = []
  const load = inTurn(codigo =>
    erp.operation(steps => steps.read(() => new Promise(() => sent.push(codigo)), { preloader: false }), {
      what: codigo,
      subject: `ordenCarga:1/${codigo}`,
    }),
  )
  for (const codigo of ['pale 1', 'pale 2', 'pale 3']) load(codigo)
  // Each start begins a new wait: pale 2 goes at about 10 seconds and pale 3 at about 20.
  await vi.advanceTimersByTimeAsync(21_000)
  expect(sent).toEqual(['pale 1', 'pale 2', 'pale 3'])
  scope.stop()
  vi.useRealTimers()
})

it('lets the labels of a box wait for it, however long, and no other box', async () => {
  vi.useFakeTimers()
  const scope = effectScope()
  const { inTurn, isPendingAt } = scope.run(() => useReadingQueue())!
  const read: string[] = []
  const calls = new Map<string, () => void>()
  const ask = (codigo: string) => {
    read.push(codigo)
    const call = () => new Promise<void>(resolve => calls.set(codigo, resolve))
    return useErpCall().read(call, { preloader: false })
  }
  // The last character is the place, so each label shares one with its box.
  for (const codigo of ['box 1', 'label 1', 'box 2', 'label 2']) inTurn(ask, codigo.at(-1))(codigo)
  // Without a place, time decides. Label 1 has not begun and counts as zero, so the save waits
  // even after box 1 is overdue.
  inTurn(ask)('save')
  expect(read).toEqual(['box 1', 'box 2'])
  await vi.advanceTimersByTimeAsync(30_000)
  expect(read).toEqual(['box 1', 'box 2'])
  calls.get('box 2')!()
  await vi.advanceTimersByTimeAsync(0)
  expect(read).toEqual(['box 1', 'box 2', 'label 2'])
  expect(isPendingAt('2')).toBe(true)
  calls.get('label 2')!()
  await vi.advanceTimersByTimeAsync(0)
  expect(['1', '2'].map(isPendingAt)).toEqual([true, false])
  scope.stop()
  vi.useRealTimers()
})
