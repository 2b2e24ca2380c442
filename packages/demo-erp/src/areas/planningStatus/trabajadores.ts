/*
 * Stores and answers how many workers a production line, or one order line on it, has at a given
 * moment. Lines with UsoNumTrabajadoresManual use counts entered by hand and kept in dotaciones;
 * the others go by the clockings. laLinea or elPedido first turns the request into a Puesto, so
 * contar and guardar serve both kinds. The end of an interval is not stored but taken from the
 * next count, so adding or deleting one needs no other update.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { IntervaloNumeroTrabajadores } from '@tillora/common/traceability/planificacion'
import type { Datos } from '../../data'
import { lineaDe, lineaPedidoDe, quitar, siguienteId } from '../../packing/buscar'
import { enHoraLocal } from '../../packing/fechas'
import { trabajadoresEnLinea } from '../../packing/personal'
import { idParteDe } from '../../packing/planificacion'
import { aceptada, below, get, rechazar, type Peticion } from '../../route'
import { pedidosEnCurso } from './pedidos'

/** A line, or with `idLineaPedido` one order line on it. */
interface Puesto {
  idLinea: number
  /**
   * 0 for the line as a whole.
   */
  idLineaPedido: number
}

/** A worker count entered by hand. It holds until the next one of the same place begins. */
export interface Dotacion extends Puesto {
  Id: number
  /**
   * Local time as text with the year first, so comparing the texts compares the moments.
   */
  desde: string
  trabajadores: number
}

/**
 * filter makes a new array, so the sort leaves the stored order alone. contar and intervalosDe
 * both rely on the newest standing first.
 */
const dotacionesDe = ({ dotaciones }: Datos, { idLinea, idLineaPedido }: Puesto) =>
  dotaciones
    .filter(fila => fila.idLinea === idLinea && fila.idLineaPedido === idLineaPedido)
    .sort((a, b) => b.desde.localeCompare(a.desde))

/** The newest first. */
const intervalosDe = (datos: Datos, puesto: Puesto) =>
  dotacionesDe(datos, puesto).map(({ Id, desde, trabajadores }, n, todas): IntervaloNumeroTrabajadores => ({
    Id,
    Fecha: `${desde.slice(0, 10)}T00:00:00`,
    HoraInicio: desde,
    HoraFin: todas[n - 1]?.desde ?? FECHA_VACIA,
    NumeroTrabajadores: trabajadores,
  }))

export function dotar(datos: Datos, puesto: Puesto, trabajadores: number, desde: string) {
  if (!lineaDe(datos, puesto.idLinea).UsoNumTrabajadoresManual)
    rechazar('La línea cuenta sus trabajadores por los marcajes.')
  // A place has at most one count per moment: saving again for the same moment overwrites the
  // number and keeps the id.
  const igual = dotacionesDe(datos, puesto).find(fila => fila.desde === desde)
  if (igual) igual.trabajadores = trabajadores
  else datos.dotaciones.push({ Id: siguienteId(datos), ...puesto, desde, trabajadores })
}

function momentoDe({ query }: Peticion) {
  const partes = /^(\d+)\/(\d+)\/(\d{4}) (\d+):(\d+)(?::(\d+))? ?$/.exec(query.momento ?? '')
  // Seconds are optional: their group is then undefined and the default 0 applies. A missing
  // momento fails the pattern and is refused.
  const [, dia, mes, ano, hora, minuto, segundo = 0] =
    partes ?? rechazar('El momento no es una fecha válida.')
  return enHoraLocal(new Date(Number(ano), Number(mes) - 1, ...[dia, hora, minuto, segundo].map(Number)))
}

const laLinea = ({ numero }: Peticion): Puesto => ({ idLinea: numero('idLineaProduccion'), idLineaPedido: 0 })

function elPedido({ datos, numero }: Peticion): Puesto {
  const [idLinea, linea] = [numero('idLineaProduccion'), lineaPedidoDe(datos, numero('idLineaPedidoVenta'))]
  // The three ids must agree, or a count could land on an order line that the caller did not mean.
  if (idParteDe(linea, idLinea) !== numero('idParteProduccion'))
    rechazar('El parte de producción no es de ese pedido y esa línea.')
  return { idLinea, idLineaPedido: linea.Id }
}

/** Where workers clock in, they are shared among the orders in progress. */
const contar = (puestoDe: typeof laLinea) => (peticion: Peticion) => {
  const { datos } = peticion
  const [puesto, momento] = [puestoDe(peticion), momentoDe(peticion)]
  // The first one not later than the moment is in force. With 5 from 08:00 and 7 from 10:30, 10:00
  // gives 5 and 07:00 gives 0.
  if (lineaDe(datos, puesto.idLinea).UsoNumTrabajadoresManual)
    return aceptada(dotacionesDe(datos, puesto).find(({ desde }) => desde <= momento)?.trabajadores ?? 0)
  // For the whole line idLineaPedido is 0, so this gives 1 and the count is not shared. With no
  // order in progress it is 1 as well, which avoids dividing by 0.
  const partes = (puesto.idLineaPedido && pedidosEnCurso(datos, puesto.idLinea).length) || 1
  // Rounded down: 7 workers on 2 orders give 3 each.
  return aceptada(Math.floor(trabajadoresEnLinea(datos, puesto.idLinea, momento).length / partes))
}

const guardar = (puestoDe: typeof laLinea) => (peticion: Peticion) => {
  dotar(peticion.datos, puestoDe(peticion), peticion.numero('numeroTrabajadores'), momentoDe(peticion))
  return aceptada()
}

export const rutasTrabajadores = below('/api/Produccion/GestionPedidos', [
  get('/DatosDeTrabajadoresQueIntervienenEnLineaProduccion', peticion =>
    aceptada(trabajadoresEnLinea(peticion.datos, laLinea(peticion).idLinea, momentoDe(peticion))),
  ),
  get('/NumeroDeTrabajadoresQueIntervienenEnLineaProduccion', contar(laLinea)),
  get('/NumeroDeTrabajadoresLineaPedidoVentaProduccion', contar(elPedido)),
  get('/GuardarNumeroTrabajadoresLinea', guardar(laLinea)),
  get('/GuardarNumeroTrabajadoresLineaPedidoVentaProduccion', guardar(elPedido)),
  get('/UltimosIntervalosLineaProduccionNumeroTrabajadores', peticion =>
    aceptada(
      intervalosDe(peticion.datos, laLinea(peticion)).slice(0, peticion.numero('numeroIntervalosConsulta')),
    ),
  ),
  get('/IntervalosNumeroTrabajadoresLineaPedidoVentaProduccion', peticion =>
    aceptada(intervalosDe(peticion.datos, elPedido(peticion))),
  ),
  get('/EliminarIntervaloFuerzaTrabajo', peticion => {
    const { datos, query } = peticion
    // Compared with the text as sent, not parsed by momentoDe, so the caller must send HoraInicio
    // just as the list gave it.
    const dotacion = dotacionesDe(datos, elPedido(peticion)).find(({ desde }) => desde === query.momento)
    quitar(datos.dotaciones, dotacion ?? rechazar('El intervalo no existe.'))
    return aceptada()
  }),
])
