/*
 * Times the opening of line planning until both lists have a row.
 */
import type { Screen } from '../screen'

export default {
  taps: ['Planificación de líneas'],
  rows: ['[aria-label="Planificados"] article', '[aria-label="Pendientes"] article'],
  limit: 1,
} satisfies Screen
