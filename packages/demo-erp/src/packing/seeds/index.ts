import type { ActividadCaja, Etiqueta, Pale, Registro, Volcado } from '../tipos'
import { crearArticulos } from './articulos'
import { crearCajas } from './cajas'
import { crearConfecciones } from './confecciones'
import { crearLineas } from './lineas'
import { crearPartidas } from './partidas'
import { crearPedidos } from './pedidos'
import { UBICACIONES } from './ubicaciones'

export const crearCasa = () => ({
  ...crearArticulos(),
  ...crearLineas(),
  ...crearConfecciones(),
  ...crearPedidos(),
  ...crearPartidas(),
  ...crearCajas(),
  ubicaciones: Object.values(UBICACIONES),
  volcados: [] as Volcado[],
  /** In the order in which they were made. */
  pales: [] as Pale[],
  registros: [] as Registro[],
  actividadesCaja: [] as ActividadCaja[],
  etiquetas: [] as Etiqueta[],
  contadores: { id: 60_000, numeroSerie: 38_400 },
})

export type Casa = ReturnType<typeof crearCasa>
