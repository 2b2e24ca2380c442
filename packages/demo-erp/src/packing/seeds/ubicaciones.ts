import type { Ubicacion } from '@tillora/common/traceability/ubicacion'

export const ubicacion = (Id: number, Codigo: string, Nombre: string): Ubicacion => ({
  Id,
  Codigo,
  Nombre,
  Almacen: { Id: 1, AlmacenMovil: false },
})

export const UBICACIONES = {
  playa: ubicacion(1, 'PLAYA', 'Playa de confeccionado'),
  camara1: ubicacion(2, 'CAM-1', 'Cámara 1 · Preenfriado'),
  camara2: ubicacion(3, 'CAM-2', 'Cámara 2 · Conservación'),
  desverdizado: ubicacion(4, 'CAM-3', 'Cámara 3 · Desverdizado'),
  muelle1: ubicacion(5, 'MUE-1', 'Muelle de carga 1'),
  muelle2: ubicacion(6, 'MUE-2', 'Muelle de carga 2'),
  recepcion: ubicacion(7, 'RECEP', 'Recepción de campo'),
}
