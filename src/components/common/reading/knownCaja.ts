import type { ArticuloElaborado } from '@tillora/common/traceability/caja'

/** A box by one of its codes, as it was read, or by what a record tells of it. */
export type KnownCaja =
  string | Partial<Pick<ArticuloElaborado, 'Id' | 'CodigoBarras' | 'IdUnicoCodigoBarras'>> | undefined

/** As text: the ERP may send a code as a number. */
const codesOf = (known: KnownCaja) =>
  (typeof known === 'string' ? [known] : [known?.CodigoBarras, known?.IdUnicoCodigoBarras]).map(
    code => code && String(code),
  )

/** A box has two codes, which may differ, and either may have been read. */
export const isCaja = (caja: ArticuloElaborado, known: KnownCaja) =>
  (typeof known === 'object' && !!known.Id && known.Id === caja.Id) ||
  codesOf(known).some(code => !!code && codesOf(caja).includes(code))

export const findCaja = (cajas: ArticuloElaborado[], known: KnownCaja) =>
  cajas.find(caja => isCaja(caja, known))
