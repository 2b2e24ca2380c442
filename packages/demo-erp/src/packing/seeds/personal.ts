/*
 * Creates the workers, their cards, the activities and the clock-ins of the day. Everything hangs
 * on the worker's id: cards and clock-ins are derived from it and refer back to it.
 */
import type { GrupoTrabajadores, Sujeto, TurnoHorario } from '@tillora/common/sujetos'
import { hoyHaceMinutos } from '../fechas'
import type { Marcaje } from '../tipos'

/**
 * Worker 1 gets code '101' and subject id 501. The cast on `ImagenPerfil` keeps the declared type,
 * where a bare null would be inferred as null alone.
 */
export const trabajador = (
  Id: number,
  Nombre: string,
  PrimerApellido: string,
  resto?: { GruposTrabajadores?: GrupoTrabajadores[]; turno?: TurnoHorario },
) => ({
  Id,
  Codigo: `${100 + Id}`,
  Sujeto: {
    Id: 500 + Id,
    Nombre,
    PrimerApellido,
    NombreSujeto: `${Nombre} ${PrimerApellido}`,
    NombreCompleto: `${Nombre} ${PrimerApellido}`,
    ImagenPerfil: null as Sujeto['ImagenPerfil'],
  },
  ...resto,
})

/**
 * The code is the id padded to three digits, so activity 1 is '001'.
 */
export const actividad = (Id: number, Nombre: string, DescripcionCorta: string) => ({
  Id,
  Codigo: `${Id}`.padStart(3, '0'),
  Nombre,
  DescripcionCorta,
})

const trabajadores = [
  trabajador(1, 'Amparo', 'Ferrer'),
  trabajador(2, 'Vicent', 'Sanchis'),
  trabajador(3, 'Nadia', 'El Amrani'),
  trabajador(4, 'Ionela', 'Popescu'),
  trabajador(5, 'Joan', 'Climent'),
  trabajador(6, 'Rosa', 'Gimeno'),
  trabajador(7, 'Moussa', 'Diallo'),
  trabajador(8, 'Lucía', 'Peris'),
]

/** Worker 8 has not come in. */
const ENTRADAS = [
  [1, 1, 2],
  [2, 1, 2],
  [3, 1, 2],
  [4, 2, 2],
  [5, 3, 1],
  [6, 2, 1],
  [7, 4, 1],
] as const

/**
 * Each entry reads worker, activity, line. The worker's id also serves as the clock-in's id, so a
 * worker may appear just once. Worker 1 came in 299 minutes ago and worker 7 at 293.
 */
export const crearPersonal = () => ({
  trabajadores,
  tarjetasTrabajador: trabajadores.map(({ Id }) => ({ tarjeta: `${7100 + Id}`, idTrabajador: Id })),
  actividades: [
    actividad(1, 'Encajado a mano', 'Encajado'),
    actividad(2, 'Tría y selección', 'Tría'),
    actividad(3, 'Volcado de palés', 'Volcado'),
    actividad(4, 'Paletizado y flejado', 'Paletizado'),
  ],
  marcajes: ENTRADAS.map(([idTrabajador, idActividad, idLinea]): Marcaje => ({
    Id: idTrabajador,
    idTrabajador,
    idActividad,
    idLinea,
    FechaHora: hoyHaceMinutos(300 - idTrabajador),
  })),
})
