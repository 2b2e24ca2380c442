import type { Screen } from '../screen'

export default {
  idLinea: 6,
  taps: ['Paletizado múltiple'],
  // No pallets show until a point is chosen.
  rows: ['[aria-label^="Puntos"] article', '[aria-label="Partidas"] li'],
  limit: 1,
} satisfies Screen
