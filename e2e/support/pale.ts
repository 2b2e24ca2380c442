import type { Erp } from '../fixtures'

/** The stand-in's record of a pallet. */
export const pale = (erp: Erp, serie: string) =>
  erp.datos.pales.find(({ NumeroSerie }) => NumeroSerie === serie)!
