import type { Existencia, UnidadContenedora } from '@tillora/common/traceability/pale'
import { FormatearXDecimales } from '@/js/common/BkNumerationSupport'

/** One of the two is missing when the batch's lines do not pair up. */
export interface ProductoAndEnvase {
  producto?: Existencia
  envase?: Existencia
}

export type PaleAPesar = ReturnType<typeof toPaleAPesar>

const ofTipo = (lineas: Existencia[], ...tipos: unknown[]) =>
  lineas.filter(({ Articulo }) => tipos.includes(Articulo.TipoArticulo))

const addUp = (quantities: number[]) =>
  FormatearXDecimales(
    quantities.reduce((sum, cantidad) => sum + cantidad, 0),
    3,
  )

/** A line that was never weighed counts with its net kilos. */
export const pesoBrutoOf = ({ PesoBruto, Cantidad }: Existencia) => PesoBruto || Cantidad

/** Nothing but their position ties a product line to its container line. */
function pairUp(lineas: Existencia[]): ProductoAndEnvase[] {
  const productos = ofTipo(lineas, 'Producto')
  const envases = ofTipo(lineas, 'Envase')
  return Array.from({ length: Math.max(productos.length, envases.length) }, (_, i) => ({
    producto: productos[i],
    envase: envases[i],
  }))
}

/** The pallet with its totals, and its contents batch by batch. */
export function toPaleAPesar({
  Id,
  NumeroSerie,
  CodigoBarrasPale,
  FechaFabricacion,
  Existencias,
}: UnidadContenedora) {
  const lineas = ofTipo(Existencias, 'Producto', 'Envase')
  const partidas = [...new Set(lineas.map(({ Partida }) => Partida?.Id))]
  return {
    Id,
    NumeroSerie,
    CodigoBarrasPale,
    FechaFabricacion,
    Existencias: partidas.map(id => pairUp(lineas.filter(({ Partida }) => Partida?.Id === id))),
    numeroEnvasesTotal: addUp(ofTipo(lineas, 'Envase').map(({ Cantidad }) => Cantidad)),
    pesoBrutoTotal: addUp(ofTipo(lineas, 'Producto').map(pesoBrutoOf)),
  }
}
