import type { DBCore } from 'dexie'
import type { Contract } from './rows'

/** Undefined for what would not come back from its file letter by letter. */
function fileOf(text: string) {
  const [start, type] = /^data:(image\/(?:png|jpeg));base64,(?=.)/.exec(text) ?? []
  if (!start) return
  const base64 = text.slice(start.length)
  try {
    const binary = atob(base64)
    if (btoa(binary) !== base64) return
    const bytes = new Uint8Array(binary.length)
    for (let at = 0; at < bytes.length; at++) bytes[at] = binary.charCodeAt(at)
    return new Blob([bytes], { type })
  } catch {
    return // It is no base64.
  }
}

async function textOf(picture: string | Blob) {
  if (typeof picture === 'string') return picture
  const bytes = new Uint8Array(await picture.arrayBuffer())
  let binary = ''
  for (let at = 0; at < bytes.length; at += 10_000)
    binary += String.fromCharCode(...bytes.subarray(at, at + 10_000))
  return `data:${picture.type};base64,${btoa(binary)}`
}

const asFile = (picture: string | Blob) =>
  typeof picture === 'string' ? (fileOf(picture) ?? picture) : picture

export function withFiles<Stored extends Partial<Contract>>(row: Stored): Stored {
  const { images, signature, changedInErp } = row
  return {
    ...row,
    ...(images && { images: images.map(asFile) }),
    ...(signature && { signature: asFile(signature) }),
    ...(changedInErp && { changedInErp: withFiles(changedInErp) }),
  }
}

/** Not within a transaction: it would end while the files are read. */
export async function withTexts(contract: Contract): Promise<Contract<string>> {
  const images = contract.images && (await Promise.all(contract.images.map(textOf)))
  const signature = contract.signature && (await textOf(contract.signature))
  return { ...contract, images, signature }
}

const picturesIn = ({ images, signature, changedInErp }: Partial<Contract>): unknown[] => [
  signature,
  ...(images ?? []),
  ...(changedInErp ? picturesIn(changedInErp) : []),
]

/** Whether `row` has texts that are files in `moved`. */
export const isMoved = (row: Contract, moved: Contract) =>
  picturesIn(moved).some((picture, at) => picture !== picturesIn(row)[at])

/**
 * Whatever writes a contract stores its photos and the signature as files, so that a row is read without them. As text
 * they would be a hundred megabytes, at each list.
 */
export const pictureFiles = {
  stack: 'dbcore',
  name: 'pictureFiles',
  create: (core: DBCore): DBCore => ({
    ...core,
    /** Strict, or a tablet whose battery dies could keep a contract without the files that go with it. */
    transaction: (tables, mode, options) =>
      core.transaction(
        tables,
        mode,
        `${tables}` === 'contracts' ? { ...options, durability: 'strict' } : options,
      ),
    table(name) {
      const table = core.table(name)
      if (name !== 'contracts') return table
      return {
        ...table,
        mutate: request =>
          table.mutate('values' in request ? { ...request, values: request.values.map(withFiles) } : request),
      }
    },
  }),
} as const
