/** Ids of more than six bytes lose their last digits. That is how the ERP has them stored. */
export function tagNumber(id: number[], reversed = false) {
  const bytes = reversed ? id : [...id].reverse()
  return Number(`0x${bytes.map(byte => (byte & 0xff).toString(16).padStart(2, '0')).join('')}`)
}

/** The id of a pretend tag that reads as this number. */
export function tagIdOf(number: number) {
  const hex = number.toString(16)
  const bytes = hex.padStart(hex.length + (hex.length % 2), '0').match(/../g) ?? []
  return [...Int8Array.from(bytes, byte => parseInt(byte, 16))].reverse()
}
