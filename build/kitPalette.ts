// @ts-expect-error The kit ships no type for it.
import { colorThemeCSSStyles } from 'framework7/shared/utils.js'
import type { Plugin } from 'vite'

const SHEET = 'virtual:kit-palette.css'
const COLORS = { primary: '#1c43e3', red: '#cb2118' }
const AT_EVERY_START = /app\.utils\.colorThemeCSSStyles\(.*?\)/

/** The kit computes its Material palettes at every start, which takes longer than all the rest. */
export const kitPalette = (): Plugin => ({
  name: 'kit-palette',
  enforce: 'pre',
  resolveId: id => (id === SHEET ? `\0${SHEET}` : undefined),
  load(id) {
    if (id.endsWith('/framework7/shared/material-colors.js')) return 'export const materialColors = null'
    if (id !== `\0${SHEET}`) return
    return colorThemeCSSStyles(COLORS)
  },
  transform(code, id) {
    if (!id.endsWith('/framework7/components/app/app-class.js')) return
    if (!AT_EVERY_START.test(code)) this.error('The kit has changed how it sets its colours')
    return code.replace(AT_EVERY_START, "''")
  },
})
