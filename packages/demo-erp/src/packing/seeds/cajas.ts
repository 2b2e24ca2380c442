/*
 * Makes boxes that are not on a pallet yet, with ids and barcodes that follow from the `Id` of
 * their packaging.
 */
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import { hoyHaceMinutos } from '../fechas'
import type { Caja } from '../tipos'
import { ENVASADOS } from './confecciones'

/**
 * Packaging 12 gives its first box the id 120001 and the barcode 12000001. Beyond 10,000 boxes the
 * ids would run into those of packaging 13.
 */
export const cajasDe = ({ Id, Articulo, Envase, Pale }: TipoEnvasadoElementoProduccion, cuantas: number) =>
  Array.from({ length: cuantas }, (_, n): Caja => ({
    Id: Id * 10_000 + n + 1,
    CodigoBarras: `${Id}${`${n + 1}`.padStart(6, '0')}`,
    Producto: Articulo,
    Envase,
    Palet: Pale,
    Fecha: hoyHaceMinutos(20),
    idPale: 0,
  }))

export const crearCajas = () => ({
  cajas: [
    ...cajasDe(ENVASADOS.expositor, 99),
    ...cajasDe(ENVASADOS.pomelo, 30),
    ...cajasDe(ENVASADOS.navelina, 10),
  ],
})
