/*
 * Defines the fixed warehouses and the locations inside them. Each location holds its warehouse
 * record itself, so `ALMACENES` has to be created before `UBICACIONES`.
 */
import type { Almacen, Ubicacion } from '../tipos'

export const almacen = (Id: number, Codigo: string, Nombre: string, resto?: Partial<Almacen>): Almacen => ({
  Id,
  Codigo,
  Nombre,
  AlmacenMovil: false,
  IdGrupoEmpresarial: 1,
  ...resto,
})

/**
 * El Ejido belongs to business group 2 and the others to the default group 1; none of the fixed
 * locations lies in it.
 */
export const ALMACENES = {
  central: almacen(1, 'A1', 'Almacén central'),
  alzira: almacen(2, 'A2', 'Cámaras de Alzira'),
  materiales: almacen(3, 'A3', 'Envases y materiales'),
  elEjido: almacen(4, 'V1', 'Almacén El Ejido', { IdGrupoEmpresarial: 2 }),
}

/**
 * The barcode is '30' and the id padded to eight digits: location 7 has '3000000007'. The prefix
 * sets it apart from a batch barcode, which begins with '20'.
 */
export const ubicacion = (
  Id: number,
  Codigo: string,
  Nombre: string,
  Almacen = ALMACENES.central,
): Ubicacion => ({
  Id,
  Codigo,
  Nombre,
  CodigoBarras: `30${`${Id}`.padStart(8, '0')}`,
  Almacen,
})

/**
 * Locations that name no warehouse are in the central one.
 */
export const UBICACIONES = {
  playa: ubicacion(1, 'PLAYA', 'Playa de confeccionado'),
  camara1: ubicacion(2, 'CAM-1', 'Cámara 1 · Preenfriado'),
  camara2: ubicacion(3, 'CAM-2', 'Cámara 2 · Conservación'),
  desverdizado: ubicacion(4, 'CAM-3', 'Cámara 3 · Desverdizado'),
  muelle1: ubicacion(5, 'MUE-1', 'Muelle de carga 1'),
  muelle2: ubicacion(6, 'MUE-2', 'Muelle de carga 2'),
  recepcion: ubicacion(7, 'RECEP', 'Recepción de campo'),
  alzira: ubicacion(8, 'ALZ-1', 'Frigorífico de Alzira', ALMACENES.alzira),
  carton: ubicacion(9, 'ALT-1', 'Altillo del cartón', ALMACENES.materiales),
  patio: ubicacion(10, 'PATIO', 'Patio de envases', ALMACENES.materiales),
}
