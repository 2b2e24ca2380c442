import { ref } from 'vue'

let session = 0
const listeners = new Set<() => void>()

/** The ERP takes the token no more, and nobody has signed in again yet. */
export const isSessionLost = ref(false)

/** At sign-out: what is still under way belongs to the user before. */
export function endSession() {
  session++
  for (const listener of [...listeners]) listener()
}

/** Gives the function that stops listening. */
export function onSessionEnd(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Call it before waiting; its result tells afterwards whether the same user is still there. */
export function watchSession() {
  const began = session
  return () => began === session
}
