// Makes the folder "android" anew: Capacitor's template, the app, and what is ours.
import { execSync } from 'node:child_process'
import { cpSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import config from '../capacitor.config.ts'
import manifest from '../package.json' with { type: 'json' }
import { patched, patchesFor } from './patches.ts'

/**
 * Relative, like the other paths here: the script must be started from the root of the project.
 */
const MAIN = 'android/app/src/main'

/** With `CI` set, Capacitor asks nothing and reports to nobody. */
const run = (command: string) =>
  execSync(command, { stdio: 'inherit', env: { ...process.env, CI: 'true', VITE_IS_WEB: 'false' } })

function removeOldProject() {
  if (!existsSync('android')) return
  // Looks through the whole tree, since a signing key may lie in any subfolder. One hit is enough
  // to stop before anything is deleted.
  const key = readdirSync('android', { recursive: true, encoding: 'utf8' }).find(file =>
    /\.(jks|keystore)$/.test(file),
  )
  if (key) throw new Error(`Move android/${key} elsewhere: the folder is about to be deleted`)
  rmSync('android', { recursive: true })
}

function applyOurs() {
  // Copying only adds and overwrites, so the template's own pictures would stay beside ours.
  for (const folder of readdirSync(`${MAIN}/res`))
    if (/^(drawable|mipmap)/.test(folder)) rmSync(`${MAIN}/res/${folder}`, { recursive: true })

  // Dots in the app id become folders: an id `a.b.c` gives `java/a/b/c/MainActivity.java`. Were
  // the template to put a file elsewhere, the copy would not replace it but stand beside it.
  for (const file of [
    `java/${config.appId.replaceAll('.', '/')}/MainActivity.java`,
    'res/xml/file_paths.xml',
  ])
    if (!existsSync(`${MAIN}/${file}`) || !existsSync(`shell/main/${file}`))
      throw new Error(`${file} must be both in the template and in shell/main, which replaces it`)
  cpSync('shell/main', MAIN, { recursive: true })

  // Several patches name the same file, so each one reads what the one before it has written.
  for (const patch of patchesFor(manifest.version)) {
    const file = `android/${patch[0]}`
    writeFileSync(file, patched(readFileSync(file, 'utf8'), patch))
  }
}

// Stays outside the `try`: when it refuses because of a key, the `catch` would delete the folder
// with the key in it.
removeOldProject()
try {
  run(`vite build --outDir ${config.webDir} --logLevel warn`)
  run('cap add android')
  applyOurs()
} catch (error) {
  rmSync('android', { recursive: true, force: true }) // Half patched, it would still build.
  throw error
}
console.log(`${config.appName} ${manifest.version} is ready to be built in the folder "android".`)
