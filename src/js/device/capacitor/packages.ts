import { registerPlugin } from '@capacitor/core'
import { Directory, Filesystem } from '@capacitor/filesystem'
import type { Files } from '../files'
import type { Installer } from '../installer'

/** The only folder that the file provider shares; UpdateInstaller.java names it too. */
const FOLDER = 'packages'
/** The bridge carries text, and a whole package at once would exhaust a small tablet's memory. */
const PIECE_BYTES = 768 * 1024

const UpdateInstaller = registerPlugin<{ install(file: { fileName: string }): Promise<void> }>(
  'UpdateInstaller',
)

const base64Of = (piece: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(piece)
  })

export const files: Files = {
  async write(name, content) {
    // The cache, so that Android may take back the room of old packages.
    const file = { path: `${FOLDER}/${name}`, directory: Directory.Cache }
    const pieceAt = (start: number) => base64Of(content.slice(start, start + PIECE_BYTES))
    await Filesystem.writeFile({ ...file, data: await pieceAt(0), recursive: true })
    for (let start = PIECE_BYTES; start < content.size; start += PIECE_BYTES)
      await Filesystem.appendFile({ ...file, data: await pieceAt(start) })
  },
}

export const installer: Installer = { install: fileName => UpdateInstaller.install({ fileName }) }
