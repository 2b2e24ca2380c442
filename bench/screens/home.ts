/*
 * Times the opening of the palletizing page until its four lists have a row.
 */
import type { Screen } from '../screen'

export default {
  taps: ['Paletizado por pedidos'],
  rows: [
    '[aria-label^="Puntos"] article',
    '.pedidos-list article',
    '[aria-label="Partidas"] li',
    '[aria-label="Últimos palés"] li',
  ],
  limit: 1,
} satisfies Screen
