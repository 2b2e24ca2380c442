/**
 * Remembers nothing: no string counts as unconfirmed, and the question resolves to undefined at
 * once.
 */
export const askIfDone = async (..._: unknown[]): Promise<'done' | 'again' | 'otherWay' | undefined> =>
  undefined
export const forgetUnconfirmed = (_: string) => {}
export const isUnconfirmed = (_: string) => false
