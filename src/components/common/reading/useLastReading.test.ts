/*
 * Checks how readings settle when verdicts arrive late or contradict each other. The notifier is
 * mocked, so what would be told to the operator can be compared as a list of calls.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { notifyReadingError } from '@/js/utils/notifyReadingError'
import { useLastReading, type Reading } from './useLastReading'

vi.mock('@/js/utils/notifyReadingError', () => ({ notifyReadingError: vi.fn() }))
// The call list is compared whole, so calls left from another test would break it.
beforeEach(() => void vi.clearAllMocks())

it('tells the late refusal of an earlier code once, and goes on showing the newer one', () => {
  const { lastReading, beginReading } = useLastReading()
  const earlier = beginReading('1')
  beginReading('2')
  earlier.refuse('No existe')
  // Already refused, so this returns early and tells nothing more.
  earlier.refuse()

  expect(lastReading.value).toEqual({ codigo: '2', state: 'waiting' })
  expect(vi.mocked(notifyReadingError).mock.calls).toEqual([['No existe : 1']])
})

it.each<[string, (options: Reading['callOptions']) => void, string, string]>([
  ['a refusal', options => options.onRefused({ Mensaje: 'Ya leída' }), 'refused', 'Ya leída'],
  ['a lost reply', options => options.tellFailure(), 'accepted', 'Naranja'],
])('a code that is found booked after %s', (_, end, state, detail) => {
  const { lastReading, beginReading } = useLastReading()
  const reading = beginReading('1')
  end(reading.callOptions)
  // After a real refusal this changes nothing. After a lost reply `isUnanswered` is set, so the
  // acceptance replaces state and detail.
  reading.accept('Naranja')
  expect(lastReading.value).toEqual({ codigo: '1', state, detail })
})
