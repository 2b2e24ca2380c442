/*
 * Gives the path of a browser to run the tests in: the one named by the environment, else an
 * installed one, else on Linux the one from a package.
 */
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
]
const PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Google\\Chrome\\Application\\chrome.exe',
]

export async function findBrowser() {
  // Taken as it is, without looking whether the file exists.
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH

  const folders = process.env.PATH?.split(delimiter) ?? []
  // The name counts before the folder: chromium in the last folder wins over google-chrome in the
  // first.
  const onPath = NAMES.flatMap(name => folders.map(folder => join(folder, name)))
  const installed = [...onPath, ...PLACES].find(existsSync)
  if (installed) return installed

  if (process.platform === 'linux') return (await import('@sparticuz/chromium')).default.executablePath()
  throw new Error('The browser tests need Chrome or Chromium: install one, or name it in CHROMIUM_PATH.')
}
