import type { Screen } from '../screen'

export default {
  taps: ['Expediciones'],
  // The groups start closed: a count shows once the 200 loads are there.
  rows: ['.groups section:nth-child(2) .badge'],
  limit: 1,
} satisfies Screen
