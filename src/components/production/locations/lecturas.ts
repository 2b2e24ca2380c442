import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { ReferenciaPale } from '@tillora/common/traceability/ubicacion'

/** The pallet as the ERP has it, or only what was read without a connection. */
export type Lectura = UnidadContenedora | ReferenciaPale
export const isPale = (lectura: Lectura): lectura is UnidadContenedora => 'Id' in lectura

export const nameOf = ({ NumeroSerie, CodigoBarrasPale }: Lectura) => NumeroSerie || CodigoBarrasPale
