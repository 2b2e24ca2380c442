/** "A/4602 · 2 palés · P3": what an action, a question or an outcome is about. */
export const joinNames = (...names: (string | number | false | null | undefined)[]) =>
  names.filter(name => name || name === 0).join(' · ')
