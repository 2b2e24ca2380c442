import type { AcumuladoExistencias } from '@tillora/common/warehouse/acumulado'

export const ubicacion = (Id: number) => ({ Id, Codigo: `U${Id}`, Nombre: `Ubicación ${Id}` })

/** A stock line for tests: a loose product in location 1, unless `rest` says otherwise. */
export const existencia = (
  Id: number,
  Cantidad: number,
  rest?: Partial<AcumuladoExistencias>,
): AcumuladoExistencias => ({
  Id,
  Cantidad,
  Articulo: { Id: 1, Codigo: 'A', Nombre: 'Naranja', TipoArticulo: '2' },
  Partida: null,
  Lote: null,
  UnidadContenedora: null,
  NumeroSerie: '',
  Ubicacion: ubicacion(1),
  Almacen: { Id: 1, Nombre: 'Central', AlmacenMovil: false },
  UbicacionDefectoArticulo: null,
  ...rest,
})
