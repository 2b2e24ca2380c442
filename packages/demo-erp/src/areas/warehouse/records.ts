import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Numerado } from '@tillora/common/warehouse/listas'
import type { Ubicacion } from '../../packing/tipos'

export interface AlbaranCompra extends Numerado {
  Id: number
  Proveedor: { NombreProveedor: string }
}

export interface LineaAUbicar {
  Id: number
  Articulo: Articulo
  Ubicacion: Ubicacion
  CantidadPosicionar: number
  /** One for each location. */
  posicionada: { Ubicacion: Ubicacion; Cantidad: number }[]
}

export interface ListaAUbicar extends Numerado {
  Id: number
  idAlbaran: number
  /** Where its goods wait. */
  idRecepcion: number
  lineas: LineaAUbicar[]
}

export interface LineaARecoger {
  Id: number
  Articulo: Articulo
  Cantidad: number
}

/** A picking list that stands alone or belongs to a production part. An order's is made from its lines. */
export interface ListaARecoger extends Numerado {
  Id: number
  parte: (Numerado & { Id: number }) | null
  idPreparacion: number
  lineas: LineaARecoger[]
}

export const records = () => ({
  albaranesCompra: [] as AlbaranCompra[],
  listasAUbicar: [] as ListaAUbicar[],
  listasARecoger: [] as ListaARecoger[],
  /** What has been picked for a line, and the stock line that it is part of now. */
  recogidas: [] as { idLinea: number; idExistencia: number; cantidad: number }[],
  /** At most one for an article in each warehouse. */
  ubicacionesPorDefecto: [] as { idArticulo: number; Ubicacion: Ubicacion }[],
  ubicacionesBloqueadas: [] as { idUbicacion: number; motivo: string }[],
  /** Articles with a serial number of their own that are listed with a pallet without lying on it. */
  accesoriosDePale: [] as { idPale: number; NumeroSerie: string }[],
})
