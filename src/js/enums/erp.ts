/** An address holds the code, as text. */
export const StreetType = Object.freeze({ 3: 'AV', 6: 'CL' })
