let inHand = Promise.resolve()

/** For what replaces a list: changed under a held card, it would lose the drop and keep a dead card. */
export const cardPutDown = () => inHand

/** Gives what puts it down. */
export function holdCard() {
  let putDown = () => {}
  inHand = new Promise(resolve => (putDown = resolve))
  return putDown
}
