/*
 * Assembles the whole in-memory state of the demo ERP from the records of each seed function, with
 * empty lists for what later work adds. The seeding functions then change this one object in
 * place.
 */
import type {
  ActividadCaja,
  Asignacion,
  Coste,
  Etiqueta,
  LineaExistencia,
  Pale,
  Registro,
  Reserva,
  Volcado,
} from '../tipos'
import { crearArticulos } from './articulos'
import { crearCajas } from './cajas'
import { crearClientes } from './clientes'
import { crearConfecciones } from './confecciones'
import { crearLineas } from './lineas'
import { crearPartidas } from './partidas'
import { crearPedidos } from './pedidos'
import { crearPersonal } from './personal'
import { ALMACENES, UBICACIONES } from './ubicaciones'

/**
 * On a shared key the later spread would win, so the seed functions must return different names.
 * `numeroPedido` starts at 2201, the highest order number in `crearPedidos`.
 */
export const crearCasa = () => ({
  ...crearArticulos(),
  ...crearLineas(),
  ...crearConfecciones(),
  ...crearPedidos(),
  ...crearPartidas(),
  ...crearCajas(),
  ...crearClientes(),
  ...crearPersonal(),
  costes: [] as Coste[],
  almacenes: Object.values(ALMACENES),
  ubicaciones: Object.values(UBICACIONES),
  volcados: [] as Volcado[],
  /** In the order in which they were made. */
  pales: [] as Pale[],
  /** The stock that is on no pallet. */
  existenciasSueltas: [] as LineaExistencia[],
  asignaciones: [] as Asignacion[],
  reservas: [] as Reserva[],
  registros: [] as Registro[],
  actividadesCaja: [] as ActividadCaja[],
  etiquetas: [] as Etiqueta[],
  contadores: { id: 60_000, numeroSerie: 38_400, numeroPedido: 2201 },
})

/**
 * Derived from the value, so a list added above joins the type by itself.
 */
export type Casa = ReturnType<typeof crearCasa>
