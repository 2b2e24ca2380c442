import { readdirSync } from 'node:fs'
import type { PageRoute } from '@/js/common/pageStack'

const AREAS = new URL('../../src/js/router/areas/', import.meta.url)
const tables = await Promise.all(readdirSync(AREAS).map(file => import(new URL(file, AREAS).href)))

/** The home and the tables of all areas, read without the bundler. */
export const routes: Omit<PageRoute, 'page'>[] = [{ path: '/' }, ...tables.flatMap(table => table.default)]
