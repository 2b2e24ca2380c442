export const Tabs = Object.freeze({ PENDING: 0, FINISHED: 1 })

/** What a choice of workers or of a work position is for. */
export const SelectionActions = Object.freeze({ START_ROUTE: 0, PAUSE: 1, RESUME: 2, START_PART: 3 })
export type SelectionActions = (typeof SelectionActions)[keyof typeof SelectionActions]

export const SignTypes = Object.freeze({ PART: 0, DELIVERY_NOTE: 1, DELIVERY_NOTE_NO_SIGN: 2 })
export type SignTypes = (typeof SignTypes)[keyof typeof SignTypes]

/** The ERP's codes for where a repair takes place. */
export const ProductionLocations = Object.freeze({ PRODUCTION_LINE: 1, ADDRESS: 5 })
