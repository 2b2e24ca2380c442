import { readdirSync } from 'node:fs'
import type { Tablet } from './lab'

/** A file in `screens` is a measure of that name: the screen shows its data in time. */
export interface Screen extends Opening {
  /** In starts of the bare page. */
  limit: number
}

export interface Opening {
  /** The names of the buttons that lead to it from the menu. The last tap is timed. */
  taps: string[]
  /** A CSS selector for a row of each of its lists. */
  rows: string[]
  /** The user's default production line. */
  idLinea?: number
  /** The user has the purchase contracts, and their download at sign-in. */
  contracts?: boolean
  /** Before the timed tap, for what taps on buttons cannot do. */
  prepare?: (tablet: Tablet) => Promise<unknown>
}

const FOLDER = new URL('screens/', import.meta.url)

export const screens: Record<string, Screen> = {}
for (const file of readdirSync(FOLDER))
  screens[file.replace('.ts', '')] = (await import(new URL(file, FOLDER).href)).default
