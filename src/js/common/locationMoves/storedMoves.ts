import { unreadableKeys, webStorage } from '@tillora/common/storage/webStorage'
import type { MovimientoPendiente } from '@tillora/common/traceability/ubicacion'
import { ref } from 'vue'
import { logError } from '@/js/utils/log'

const KEY = 'movimientosDeAlmacen'

/** Web storage holds the only copy; this makes a screen that has read it read it again. */
const saves = ref(0)

/** Undefined for a text that is no list of moves. */
function parse(text: string | null) {
  try {
    const moves = JSON.parse(text || '[]') as MovimientoPendiente[]
    if (moves.every(move => move.ElementoMover && move.UbicacionDestino)) return moves
  } catch {
    return undefined
  }
}

/** A fresh list, oldest first. Reactive. */
export function obtenerMovimientosDeAlmacenPendientes() {
  void saves.value
  const moves = parse(webStorage.getItem(KEY))
  if (!moves) unreadableKeys.add(KEY)
  return moves ?? []
}

/** False when the storage is full or barred: the queue is then as it was. */
export function guardarMovimientosDeAlmacenPendientes(moves: MovimientoPendiente[]) {
  try {
    const before = localStorage.getItem(KEY)
    if (before && !parse(before)) localStorage.setItem(`${KEY}.ilegible`, before)
    localStorage.setItem(KEY, JSON.stringify(moves))
  } catch (error) {
    logError(error)
    return false
  }
  saves.value++
  return true
}
