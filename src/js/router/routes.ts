import type { PageRoute } from '@/js/common/pageStack'

const tables = import.meta.glob<PageRoute[]>('./areas/*.ts', { eager: true, import: 'default' })

/** The tables of all areas. The ERP's menu holds these paths, so none of them may change. */
export const routes = Object.values(tables).flat()
