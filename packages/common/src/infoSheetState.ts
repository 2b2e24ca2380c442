/** The verdict that the result sheet shows. */
export const InfoSheetState = {
  DEFAULT: 'DEFAULT',
  ENTER: 'ENTER',
  CAUTION: 'CAUTION',
  EXIT: 'EXIT',
  ISSUE: 'ISSUE',
  BLOCKING_ISSUE: 'BLOCKING_ISSUE',
  ERROR: 'ERROR',
} as const
export type InfoSheetState = keyof typeof InfoSheetState
