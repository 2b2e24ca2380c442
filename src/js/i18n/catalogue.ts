export interface Messages {
  [name: string]: string | Messages
}

/** A file holds the texts below the key that it is named after; "_root" those without a dot in their key. */
export function assembleCatalogue(files: Record<string, Messages>): Messages {
  const { _root, ...rest } = Object.fromEntries(
    Object.entries(files).map(([path, messages]) => [path.replace(/.*\/|\.json$/g, ''), messages]),
  )
  return { ..._root, ...rest }
}
