let inHand = Promise.resolve()
let putDown = () => {}

/** For what replaces a list: changed under a held card, it would lose the drop and keep a dead card. */
export const cardPutDown = () => inHand

/** Gives what puts it down. There is only one at a time. */
export function holdCard() {
  putDown()
  inHand = new Promise(resolve => (putDown = resolve))
  return putDown
}
