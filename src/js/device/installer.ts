import { filesInMemory } from './files'
import { onDevice } from './onDevice'
import { failIfToldTo, note, pretend } from './pretend'

export interface Installer {
  /**
   * Takes a file of the private folder. Fails when the user refuses, and unless the package has the
   * application id and the certificate of the installed app.
   */
  install(fileName: string): Promise<void>
}

/** A browser installs nothing: it saves the package, for the system's own installer to check. */
const inBrowser: Installer = {
  async install(fileName) {
    const content = filesInMemory.get(fileName)
    if (!content) throw new Error(`There is no file ${fileName}`)
    const href = URL.createObjectURL(content)
    Object.assign(document.createElement('a'), { href, download: fileName }).click()
    URL.revokeObjectURL(href)
  },
}

const pretended: Installer = {
  async install(fileName) {
    failIfToldTo('installer')
    note('installer', fileName)
  },
}

export const installer = pretend ? pretended : (onDevice('installer') ?? inBrowser)
