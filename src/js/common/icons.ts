/*
 * Looks up icon drawings by name, beginning with the set that comes with the start. The first name
 * missing from it makes `drawingOf` load all drawings; replacing the shallow ref then updates
 * whatever has read it.
 */
import named from 'virtual:texts-and-icons/start'
import { shallowRef } from 'vue'
import { logError } from '@/js/utils/log'

const icons = shallowRef(named.icons)
let hasAll = false

export const addIcons = (added: Record<string, string>) => void (icons.value = { ...icons.value, ...added })

export async function loadAllIcons() {
  if (hasAll) return
  icons.value = (await import('./iconDrawings')).default
  // Set only after the import has succeeded, so that a failed load is tried again at the next
  // missing icon.
  hasAll = true
}

/** An icon is one path. One that is still on its way is empty. */
export function drawingOf(name: string): { viewBox?: string; outline?: string } | undefined {
  // `viewBox` must come before the path. The space before `d=` keeps an `id="` from matching, and
  // the `s` flag lets the gap span lines.
  const [, viewBox, outline] = icons.value[name]?.match(/viewBox="(.*?)".*? d="([^"]*)/s) ?? []
  if (outline) return { viewBox, outline }
  if (hasAll) return void console.error(`There is no icon "${name}"`)
  loadAllIcons().catch(logError)
  return {}
}
