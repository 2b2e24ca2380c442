import type { Existencia, UnidadContenedora } from '@tillora/common/traceability/pale'

/** One of the two is missing when the batch's lines do not pair up. */
export interface ProductoYEnvase {
  producto?: Existencia
  envase?: Existencia
}

export type PaleAPesar = ReturnType<typeof comoPaleAPesar>

const deTipo = (lineas: Existencia[], ...tipos: unknown[]) =>
  lineas.filter(({ Articulo }) => tipos.includes(Articulo.TipoArticulo))

const sumar = (cantidades: number[]) =>
  Number(cantidades.reduce((suma, cantidad) => suma + cantidad, 0).toFixed(3))

/** A line that was never weighed counts with its net kilos. */
export const pesoBrutoDe = ({ PesoBruto, Cantidad }: Existencia) => PesoBruto || Cantidad

/** Nothing but their position ties a product line to its container line. */
function emparejar(lineas: Existencia[]): ProductoYEnvase[] {
  const productos = deTipo(lineas, 'Producto')
  const envases = deTipo(lineas, 'Envase')
  return Array.from({ length: Math.max(productos.length, envases.length) }, (_, i) => ({
    producto: productos[i],
    envase: envases[i],
  }))
}

/** The pallet with its totals, and its contents batch by batch. */
export function comoPaleAPesar({
  Id,
  NumeroSerie,
  CodigoBarrasPale,
  FechaFabricacion,
  Existencias,
}: UnidadContenedora) {
  const lineas = deTipo(Existencias, 'Producto', 'Envase')
  const partidas = [...new Set(lineas.map(({ Partida }) => Partida?.Id))]
  return {
    Id,
    NumeroSerie,
    CodigoBarrasPale,
    FechaFabricacion,
    Existencias: partidas.map(id => emparejar(lineas.filter(({ Partida }) => Partida?.Id === id))),
    numeroEnvasesTotal: sumar(deTipo(lineas, 'Envase').map(({ Cantidad }) => Cantidad)),
    pesoBrutoTotal: sumar(deTipo(lineas, 'Producto').map(pesoBrutoDe)),
  }
}
