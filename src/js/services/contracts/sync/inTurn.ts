let last: Promise<unknown> = Promise.resolve()

/** A download that overlapped an upload could put an older copy over a record that was just accepted. */
export function inTurn(work: () => Promise<void>) {
  const done = last.then(work)
  last = done.catch(() => {})
  return done
}
