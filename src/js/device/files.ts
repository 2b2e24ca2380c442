import { onDevice } from './onDevice'
import { failIfToldTo, note, pretend } from './pretend'

/** The app's private folder. */
export interface Files {
  /** Creates or replaces. */
  write(name: string, content: Blob): Promise<void>
}

/** In a browser the files last as long as the page. */
export const filesInMemory = new Map<string, Blob>()

const inBrowser: Files = {
  write: async (name, content) => void filesInMemory.set(name, content),
}

const pretended: Files = {
  async write(name, content) {
    failIfToldTo('files')
    note('files', name, content.size)
  },
}

export const files = pretend ? pretended : (onDevice('files') ?? inBrowser)
