let session = 0

/** At sign-out: what is still under way belongs to the user before. */
export const endSession = () => void session++

/** Call it before waiting; its result tells afterwards whether the same user is still there. */
export function watchSession() {
  const began = session
  return () => began === session
}
