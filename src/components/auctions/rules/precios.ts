// Prices travel in currency units, and are held and shown in whole hundredths.

export const MAX_PRECIO = 100_000_000_000

export const toHundredths = (units: number) => Math.round(units * 100)

export const inHundredths = <T extends { Precio: number }>(listin: T) => ({
  ...listin,
  Precio: toHundredths(listin.Precio),
})

export const inUnits = <T extends { Precio: number }>(listin: T) => ({
  ...listin,
  Precio: listin.Precio / 100,
})

const rising = (ladder: number[]) => ladder.toSorted((a, b) => a - b)

export const precioAbove = (ladder: number[], precio: number) => rising(ladder).find(step => step > precio)

export const precioBelow = (ladder: number[], precio: number) =>
  rising(ladder).findLast(step => step < precio)

/** An auction runs downwards: a new listing starts one step below those of its article that are open and sold. */
export function startPrecio(ladder: number[], openPrecios: number[]) {
  const sold = openPrecios.filter(precio => precio > 0)
  if (!sold.length) return ladder.at(-1) ?? 0
  return precioBelow(ladder, Math.min(...sold)) ?? rising(ladder)[0] ?? 0
}
