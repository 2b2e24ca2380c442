import type { ValueOf } from '@tillora/common/enums'

/** What a part of a page reports, so that the page can warn about unsaved work. */
export const ComponentState = Object.freeze({ INITIAL: 0, NEW: 1, EDIT: 2 })
export type ComponentState = ValueOf<typeof ComponentState>
