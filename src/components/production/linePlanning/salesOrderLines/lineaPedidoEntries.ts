/*
 * Turns rows of sales-order lines into one entry per order line, and filters the entries by the
 * texts typed for their fields.
 */
import { containsTyped } from '@/components/common/search/searchRecords'
import { groupBy } from '@tillora/common/objects'
import type { LineaPedidoParaProduccion, SalidaPrevista } from '@tillora/common/traceability/planificacion'

export type Entry = Omit<LineaPedidoParaProduccion, 'ParteProduccionPrevistoSalida'> & {
  salidas: SalidaPrevista[]
}

/**
 * Three rows of one order line, two of them with a planned output, become one entry with two
 * `salidas`; its other fields come from the first row.
 */
export const entriesOf = (rows: LineaPedidoParaProduccion[]) =>
  [...groupBy(rows, row => row.IdLineaPedidoVenta).values()].map((own): Entry => ({
    ...own[0]!,
    salidas: own.flatMap(row => row.ParteProduccionPrevistoSalida ?? []),
  }))

const TEXTS = {
  customer: (entry: Entry) => entry.LineaPedidoVenta.PedidoVenta.Cliente?.Nombre,
  product: (entry: Entry) => entry.Producto?.Nombre,
  package: (entry: Entry) => entry.Envase?.Nombre,
  reference: (entry: Entry) => entry.LineaPedidoVenta.PedidoVenta.Referencia,
}
type Field = keyof typeof TEXTS
export type SearchTexts = Partial<Record<Field, string>>

/**
 * An entry has to match every field given; with no fields, all entries pass.
 */
export const matching = (entries: Entry[], texts: SearchTexts) =>
  entries.filter(entry =>
    (Object.keys(texts) as Field[]).every(field => containsTyped(TEXTS[field](entry), texts[field]!)),
  )

export const parteText = (parte?: Entry['ParteProduccion']) =>
  parte ? `${parte.Serie ?? ''} / ${parte.Numero}` : ''
