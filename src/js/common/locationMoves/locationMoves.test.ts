/*
 * Checks what becomes of the stored queue of pallet moves when replies come, fail, hang or
 * overtake each other. The first cases run `settleMoves` alone on queues written as short text;
 * the others save a queue, set `erp.answer`, send, and read the queue back. The retry timer and
 * its counters `asked` and `answered` are module state that outlives a test, so the retry tests
 * count relative to their own `arm` calls.
 */
import type { MovimientoPendiente } from '@tillora/common/traceability/ubicacion'
import { afterEach, expect, test, vi } from 'vitest'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { isLocked } from '@/js/common/erp/taps'
import { connectivity } from '@/js/device/connectivity'
import { fakeErp } from '@/js/services/fakeErp'
import {
  MOVES,
  ProgramarSincronizacionDeCambiosDeUbicacionPendientes as arm,
  sendMove,
  sendPendingMoves,
} from './BkSynchronizationSupport'
import { settleMoves } from './settleMoves'
import {
  guardarMovimientosDeAlmacenPendientes as save,
  obtenerMovimientosDeAlmacenPendientes as read,
} from './storedMoves'

const erp = fakeErp()
afterEach(() => void vi.useRealTimers())

/** "1A": pallet 1 to location A, by serial number. "b1A": the same by barcode. */
const moves = (text: string) =>
  text.split(' ').map((move): MovimientoPendiente => ({
    ElementoMover:
      move[0] === 'b' ? { CodigoBarrasPale: move.slice(0, -1) } : { NumeroSerie: move.slice(0, -1) },
    UbicacionDestino: { Id: 1, Codigo: move.at(-1)!, Nombre: '' },
  }))
/** "1+": pallet 1 was moved. "1x": it was refused with the message "x". */
const results = (text: string) =>
  text.split(' ').map(([NumeroSerie, Mensaje = '']) => ({
    UnidadLogistica: { NumeroSerie, CodigoBarrasPale: `b${NumeroSerie}` },
    Resultado: Mensaje === '+',
    Mensaje,
  }))
/**
 * Turns a queue back into the notation of `moves`, with the message of the last refusal behind it:
 * "1Ax" is pallet 1 to A, refused with "x".
 */
const textOf = (queue: MovimientoPendiente[]) =>
  queue
    .map(({ ElementoMover, UbicacionDestino, UltimoIntentoSincronizacion: intento }) =>
      [...Object.values(ElementoMover), UbicacionDestino.Codigo, intento?.MensajeError].join(''),
    )
    .join(' ')

// The columns are the queue, how many of its first moves were sent, the verdicts, and what must be
// left. With "1A 1B" and "1+ 1x" the first verdict takes 1A away and the second marks 1B. A single
// "1+" clears both b1A and 1B, because a result carries the serial number and the barcode.
test.each([
  ['the later move is refused', '1A 1B', 2, '1+ 1x', '1Bx'],
  ['the earlier move is refused', '1A 1B', 2, '1x 1+', ''],
  ['one result for two moves, by either identifier', 'b1A 2A 1B', 3, '1+', '2A'],
  ['refusals mark every move of the pallet', '1A 2A 1B', 3, '1x 2+ 1y', '1Ay 1By'],
  ['a move queued meanwhile stays', '1A 1B 1C', 2, '1x 1+', '1C'],
  ['a move queued meanwhile has not been refused', '1A 1B', 1, '1x', '1Ax 1B'],
  ['a result for no move', '1A', 1, '2+ 3x', '1A'],
])('%s', (_, queue, sent, verdicts, left) => {
  expect(textOf(settleMoves(moves(queue), sent, results(verdicts)))).toBe(left)
})

// "A" has nothing before its location letter, so its move has an empty serial number. If empty
// ones were compared, a pallet without a number would clear the move of another.
test('an empty identifier matches nothing', () => {
  const result = {
    UnidadLogistica: { NumeroSerie: '', CodigoBarrasPale: 'b1' },
    Resultado: true,
    Mensaje: '',
  }
  expect(settleMoves(moves('A'), 1, [result])).toHaveLength(1)
})

// The text is cut off in the middle of a key and cannot be parsed. `save` has to copy it to the
// second key before overwriting it, or the moves in it would be lost.
test('an unreadable queue counts as empty, and is put aside before the first save', () => {
  localStorage.setItem('movimientosDeAlmacen', '[{"Elem')
  expect(read()).toEqual([])
  save([])
  expect(localStorage.getItem('movimientosDeAlmacen')).toBe('[]')
  expect(localStorage.getItem('movimientosDeAlmacen.ilegible')).toBe('[{"Elem')
})

test.each([
  [{ Valor: true }, '1B'],
  [{ Valor: false, Mensaje: 'Sin permiso' }, '1A 2A 1B'],
  [{ Valor: false, Mensaje: JSON.stringify(results('1+ 2x')) }, '2Ax 1B'],
])('only what was sent can leave: %j', async (reply, left) => {
  save(moves('1A 2A'))
  // Queues 1B while the request is under way. It must survive all three replies, even the one that
  // reports pallet 1 as moved, because only the first two entries were sent.
  erp.answer = () => save([...read(), ...moves('1B')]) && reply
  await sendPendingMoves()
  expect(textOf(read())).toBe(left)
})

test('a reply does not bring back a queue that was wiped with its server', async () => {
  save(moves('1A 2A'))
  // The first two entries are no longer 1A and 2A when the reply is handled. `changeQueue`
  // compares them with what was sent and then writes nothing.
  erp.answer = () => {
    localStorage.clear()
    save(moves('1B'))
    return { Valor: false, Mensaje: JSON.stringify(results('1+ 2x')) }
  }
  await sendPendingMoves()
  expect(textOf(read())).toBe('1B')
})

test('a connected move overtakes what was queued for its pallets', async () => {
  save(moves('1A 2A b1B 3A'))
  // Only results that succeeded reach the queue. Pallet 1 loses both 1A and b1B, while the refused
  // pallet 2 keeps its move without an error mark.
  erp.answer = () => ({ Valor: true, Mensaje: JSON.stringify(results('1+ 2x')) })
  await sendMove([{ Id: 12 }, { Id: 15 }], { Id: 4, Codigo: 'C', Nombre: '' })
  expect(erp.requests[0]?.query).toEqual({ idsArticulosNumerosSerie: '12,15', idUbicacionDestino: '4' })
  expect(textOf(read())).toBe('2A 3A')
})

test('a connected move without a reply takes along what was queued for its pallets', async () => {
  save(moves('1A 2A b1B'))
  // After a network error the move may have been done all the same. The queued moves of the pallet
  // are therefore pointed at C: sent later, they would otherwise carry it back to A or B. With no
  // reply to name the pallet, both identifiers must come from the caller.
  erp.answer = () => Promise.reject(new Error('Network Error'))
  const pale = { Id: 12, NumeroSerie: '1', CodigoBarrasPale: 'b1' }
  await expect(sendMove([pale], { Id: 4, Codigo: 'C', Nombre: '' })).rejects.toThrow()
  expect(textOf(read())).toBe('1C 2A b1C')
})

test('a retry that hangs blocks the next one for a minute at most', async () => {
  vi.useFakeTimers()
  save(moves('1A'))
  erp.answer = () => new Promise(() => {})
  arm()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(isLocked(MOVES)).toBe(true)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(isLocked(MOVES)).toBe(false)

  erp.answer = () => ({ Valor: true })
  arm()
  await vi.advanceTimersByTimeAsync(60_000)
  await vi.waitFor(() => expect(read()).toEqual([]))
})

test('the retry waits for a connection and for an answer, and ends with that', async () => {
  vi.useFakeTimers()
  const isOnline = vi.spyOn(connectivity, 'isOnline').mockReturnValue(false)
  erp.answer = () => Promise.reject(new Error('Network Error'))
  save(moves('1A'))
  arm()
  // A second `arm` keeps the timer that is already set, so there is still one try a minute.
  arm()
  await vi.advanceTimersByTimeAsync(150_000)
  expect(erp.requests).toEqual([])

  isOnline.mockReturnValue(true)
  // Offline, the timer fires at 60 and 120 seconds and only sets itself again. The next one, at
  // 180, is the first to send, and its failure leaves the queue as it was.
  await vi.advanceTimersByTimeAsync(30_000)
  expect([erp.requests.length, textOf(read())]).toEqual([1, '1A'])
  erp.answer = () => ({ Valor: false, Mensaje: JSON.stringify(results('1x')) })
  await vi.advanceTimersByTimeAsync(60_000)
  await vi.waitFor(() => expect(textOf(read())).toBe('1Ax'))
  await vi.advanceTimersByTimeAsync(60_000)
  // The refused move is still queued, but `answered` has caught up with `asked`, so the timer is
  // not set again.
  expect(erp.requests).toHaveLength(2)
})

test('a reply ends its tries, however late, and a refusal is told once', async () => {
  vi.useFakeTimers()
  const alert = vi.spyOn(BkNotification, 'Alert')
  const answerAfter = (ms: number, reply: unknown) =>
    (erp.answer = () => new Promise(resolve => setTimeout(resolve, ms, reply)))
  save(moves('1A'))
  answerAfter(100_000, { Valor: false, Mensaje: JSON.stringify(results('1x')) })
  arm()
  await vi.advanceTimersByTimeAsync(600_000)
  // The first reply takes 100 seconds, and by then a second try is out. It ends the tries, so no
  // third request follows, and the two refusals give one alert.
  expect([erp.requests.length, alert.mock.calls.length]).toEqual([2, 1])

  answerAfter(15_000, { Valor: true })
  arm()
  await vi.advanceTimersByTimeAsync(72_000)
  save([...read(), ...moves('2A')])
  // Raises `asked` above the number that the running try has noted. Its reply takes 1A away but
  // cannot end the tries, and a fourth request carries 2A.
  arm() // The reply that is still to come knows nothing of it.
  await vi.advanceTimersByTimeAsync(600_000)
  expect([erp.requests.length, textOf(read())]).toEqual([4, ''])
  arm()
  await vi.advanceTimersByTimeAsync(60_000)
  // The timer has fired once more, but with an empty queue there is nothing to send.
  expect(erp.requests).toHaveLength(4)
})

test('of two tries that are answered in turn, the second leaves no move behind', async () => {
  vi.useFakeTimers()
  const replies: (() => void)[] = []
  erp.answer = () => new Promise(resolve => replies.push(() => resolve({ Valor: true })))
  const answer = async () => {
    replies.shift()!()
    // Advancing by nothing lets the promises behind the reply settle before the queue is read.
    await vi.advanceTimersByTimeAsync(0)
  }
  save(moves('1A'))
  arm()
  await vi.advanceTimersByTimeAsync(60_000)
  save(moves('1A 2A'))
  arm()
  await vi.advanceTimersByTimeAsync(120_000)
  expect(replies).toHaveLength(2)
  await answer()
  await answer()
  // The first reply removes 1A, the one move it was sent with. The second was sent with 1A and 2A,
  // but the queue now begins with 2A, so it changes nothing and the tries go on. A third request
  // then clears 2A.
  expect(textOf(read())).toBe('2A')
  await vi.advanceTimersByTimeAsync(60_000)
  await answer()
  expect(textOf(read())).toBe('')
  await vi.advanceTimersByTimeAsync(600_000)
  expect(erp.requests).toHaveLength(3)
})

// Success without a request lets the caller go on as if the moves had just been sent.
test('an empty queue is not sent: a try that is answered meanwhile has emptied it', async () => {
  save([])
  expect(await sendPendingMoves()).toMatchObject({ Valor: true })
  expect(erp.requests).toEqual([])
})
