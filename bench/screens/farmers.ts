import type { Screen } from '../screen'

export default {
  contracts: true,
  taps: ['Contratos de compra'],
  // The page lists nobody before a search, which then runs in memory: what takes time is reading all farmers.
  rows: ['[aria-busy="false"] .blank'],
  limit: 1,
} satisfies Screen
