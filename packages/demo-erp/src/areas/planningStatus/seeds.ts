/*
 * Seeds one production line with six orders of a single packing, so that orders are found running,
 * paused, waiting and finished, the last both just now and a day ago. For each order it makes the
 * finished pallets, plans the rest and writes the costs if work has begun. The line has to be in
 * datos before dotar is called, which looks it up and refuses lines without
 * UsoNumTrabajadoresManual.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { Datos } from '../../data'
import { clienteDe, lineaPedidoDe } from '../../packing/buscar'
import { haceMinutos } from '../../packing/fechas'
import { crearPaleDe } from '../../packing/mercancias'
import { iniciarPale } from '../../packing/pales'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { idParteDe, planificar } from '../../packing/planificacion'
import { envase, MARCAS, PALETS, producto } from '../../packing/seeds/articulos'
import { CLIENTES } from '../../packing/seeds/clientes'
import { envasado } from '../../packing/seeds/confecciones'
import { linea, punto } from '../../packing/seeds/lineas'
import { partida } from '../../packing/seeds/partidas'
import { UBICACIONES } from '../../packing/seeds/ubicaciones'
import { dotar } from './trabajadores'

const LINEA = 55
const PUNTO = 551
const DIA = 24 * 60

const nispero = { Id: 55001, Codigo: 'NIS', Nombre: 'Níspero Algerie' }
const NISPERO = producto(55101, 'NISGG', 'Níspero Algerie extra GG', 'Níspero GG', nispero)
const BANDEJA = envase(55201, 'BAN6', 'Bandeja de 6 kg', 'Bandeja 6 kg', 6)
const NISPEROS = envasado(5501, NISPERO, BANDEJA, PALETS.europeo, MARCAS.laVega, 100)

/** Each order has one line, whose id is its number followed by 1. Its costs began and stopped so many minutes ago. */
const PEDIDOS = [
  { Numero: 5501, cliente: CLIENTES.grunhof, pales: 5, hechos: 2, desde: 50 },
  { Numero: 5502, cliente: CLIENTES.midi, pales: 1, hechos: 1, desde: 35 },
  { Numero: 5503, cliente: CLIENTES.duart, pales: 3, hechos: 1, desde: 150, hasta: 110 },
  { Numero: 5504, cliente: CLIENTES.northgate, pales: 4, hechos: 0 },
  { Numero: 5505, cliente: CLIENTES.midi, pales: 1, hechos: 1, desde: 200, hasta: 0 },
  { Numero: 5506, cliente: CLIENTES.duart, pales: 1, hechos: 1, desde: DIA + 90, hasta: DIA },
]

export function sembrar(datos: Datos) {
  const Partida = { ...partida(5501, NISPERO), Id: 55301 }
  datos.familias.push(nispero)
  datos.articulos.push(NISPERO, BANDEJA)
  datos.partidas.push(Partida)
  datos.lineas.push(
    linea(LINEA, 'Mesas de níspero', 'Níspero', {
      UsoNumTrabajadoresManual: true,
      PuntosDePaletizado: [punto(PUNTO, 'Final de mesa')],
    }),
  )

  for (const { Numero, cliente, pales, hechos, desde, hasta } of PEDIDOS) {
    const Id = Numero * 10 + 1
    const pedido = crearPedido(datos, clienteDe(datos, cliente.Id), { Numero, Referencia: `NIS-${Numero}` })
    anadirLinea(datos, pedido, NISPEROS, pales, {
      Id,
      idOrdenProduccion: Id,
      observaciones: {
        pedido: 'Cargar a primera hora.',
        linea: 'Una sola capa, con papel de seda.',
        porte: '',
      },
    })
    for (let n = 0; n < hechos; n++)
      crearPaleDe(datos, NISPEROS, Partida, {
        idLineaPedido: Id,
        idPunto: PUNTO,
        Ubicacion: UBICACIONES.camara2,
      })
    // 5501 has 2 of 5 pallets made and gets 3 planned. Fully made orders such as 5502 get no plan,
    // and pedidosDe finds them through their costs alone.
    if (hechos < pales) planificar(datos, PUNTO, Id, pales - hechos)
    // 5504 stops here: with no cost record it is waiting.
    if (desde === undefined) continue

    // Tests for undefined and not for a falsy value, because the 0 in 5505 means stopped just now.
    // Only a missing hasta leaves the stretch open.
    const FechaFinReal = hasta === undefined ? FECHA_VACIA : haceMinutos(hasta)
    // FechaFinal is filled only when no pallet is left to make. 5503 stopped 110 minutes ago with
    // 1 of 3 made, so its stretch is closed but its costs are not: paused. 5502 has its only
    // pallet but no stop, so it still runs.
    datos.costes.push({
      Id: idParteDe(lineaPedidoDe(datos, Id), LINEA),
      FechaInicio: haceMinutos(desde),
      FechaFinal: hechos < pales ? FECHA_VACIA : FechaFinReal,
      tramos: [{ FechaFinReal }],
    })
  }
  iniciarPale(datos, PUNTO, NISPEROS, 55011)

  // An order line of 0 stands for the whole production line. 55011 has 6 workers from 50 minutes
  // ago and 4 from 35 minutes ago, so the first count held for 15 minutes.
  for (const [idLineaPedido, trabajadores, minutos] of [
    [0, 5, 200],
    [0, 7, 50],
    [55011, 6, 50],
    [55011, 4, 35],
    [55021, 3, 35],
    [55051, 5, 200],
  ] as const)
    dotar(datos, { idLinea: LINEA, idLineaPedido }, trabajadores, haceMinutos(minutos))
}
