/*
 * Requests for counting stock, regularising it and deleting counts, plus one that creates a lot.
 * The counts travel as a whole array in the third argument, with the second left empty.
 */
import type { RecuentoExistencia } from '@tillora/common/almacen'
import type { Fecha, RespuestaValidacion } from '@tillora/common/respuesta'
import type { Lote } from '@tillora/common/traceability/partida'
import { ApiModule, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'

const { post, del } = resource(`${ApiModule.Warehouse}/RecuentoYRegularizacion`)

/**
 * The reverse of the calls below: the criteria go in the second argument and the third is null.
 */
export const callStockCountToDate = (
  fecha: Fecha,
  idArticulo: number,
  idAlmacen: number,
  idUbicacion: number,
  idFamiliaArticulo: number,
) =>
  post<unknown>(
    '/ExistenciasAFechaParaRecuento',
    { fecha, idArticulo, idAlmacen, idUbicacion, idFamiliaArticulo },
    null,
  )

export const callStockCount = (counts: RecuentoExistencia[]) =>
  post<Once<object | null>>('/Recuento', {}, counts)

/**
 * Takes the same list as `callStockCount`; the path alone decides whether regularisation is
 * included.
 */
export const callStockCountAndRegularization = (counts: RecuentoExistencia[]) =>
  post<Once<object | null>>('/RecuentoConRegularizacion', {}, counts)

export const callRegularizeCount = (counts: RecuentoExistencia[]) =>
  post<unknown>('/Regularizacion', {}, counts)

/** The reply judges the counts one by one. */
export const callDeleteCount = (counts: RecuentoExistencia[]) =>
  del<RespuestaValidacion>('/Recuento', {}, counts)

/**
 * Builds its own resource because `/Lotes` lies directly under the warehouse module, outside the
 * prefix that `post` above carries.
 */
export const callNewLot = (lot: Lote) =>
  resource(ApiModule.Warehouse).post<RespuestaValidacion<Lote>>('/Lotes', {}, lot)
