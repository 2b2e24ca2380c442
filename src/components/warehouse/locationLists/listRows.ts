import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { Numerado } from '@tillora/common/warehouse/listas'

/** A line of a put-away or picking list, as it is shown. */
export interface ListRow {
  articulo: Articulo | null
  done: number
  total: number
  isComplete: boolean
  stock?: number
  warning?: string
}

export interface LocatedRow extends ListRow {
  ubicacion: Ubicacion
}

/** What a list is for. */
export interface DocumentHeading {
  /** The document's kind and number; empty for a kind that is not known. */
  name: string
  party?: string
}

export const numberOf = ({ Serie, Numero }: Numerado) => `${Serie ?? ''}/${Numero}`

export const hasBarcode = (articulo: Articulo | null, codigo: string) =>
  !!articulo?.CodigosBarras?.some(({ Codigo }) => Codigo === codigo)

export const titleOf = (ubicacion: Ubicacion | null) =>
  ubicacion ? `${ubicacion.Codigo} - ${ubicacion.Nombre}` : undefined
