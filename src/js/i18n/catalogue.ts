export interface Messages {
  [name: string]: string | Messages
}

function merge(known: Messages, added: Messages) {
  const merged = { ...known }
  for (const [name, value] of Object.entries(added)) {
    const present = merged[name]
    merged[name] = typeof present === 'object' && typeof value === 'object' ? merge(present, value) : value
  }
  return merged
}

/** A file holds the texts of one subject under their whole keys, so several may add to one group. */
export const assembleCatalogue = (files: Record<string, Messages>) => Object.values(files).reduce(merge, {})
