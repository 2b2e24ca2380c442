/*
 * Proposes which palletizing point should take each pending order, without storing anything.
 * Orders are weighted by the chosen criteria, sorted, and dealt out in turn to the points of the
 * lines sent. An order that lacks stock or a usable line goes to the failed list with its reasons,
 * and the rest of the run goes on. The caller gets both lists in Tag.
 */
import { TipoEntidadPrioridadProduccion } from '@tillora/common/enumsProduccion'
import type {
  MensajePropuesta,
  Planification,
  PlanificationCriterionQuillon,
  PlanningRequest,
} from '@tillora/common/production/planificador'
import type { Datos } from '../../data'
import { lineaPedidoDe, porId, sumar } from '../../packing/buscar'
import { aceptada, post, rechazar } from '../../route'
import { existenciasDeFamilia } from './existencias'
import { prioridadDe } from './prioridades'
import { cantidadesDe, lugarDelPunto, nombreDeLinea } from './respuestas'

/**
 * Its mere presence among the criteria turns on the stock check; Value and Weight play no part in
 * that.
 */
const STOCK_POR_FAMILIA = 8
/** From this many pallets on, an order is spread over two points. */
const PALES_DE_UN_PEDIDO_GRANDE = 10

const lineaDelPedido = (datos: Datos, pedido: Planification) =>
  lineaPedidoDe(datos, pedido.LineaPedidoVenta?.Id ?? 0)

/** A switch weighs the same for all; a list weighs only for the orders of those in it, and more by their priority. */
function conPrioridad(datos: Datos, pedido: Planification, criterios: PlanificationCriterionQuillon[]) {
  const { Cliente } = lineaDelPedido(datos, pedido).PedidoVenta
  // Criterion types 1 to 3 point to the entity of the order's customer that the list is compared
  // with.
  const entidades: Record<number, [tipo: number, id: number]> = {
    1: [TipoEntidadPrioridadProduccion.Cliente, Cliente.Id],
    2: [TipoEntidadPrioridadProduccion.TipoCliente, Cliente.TipoCliente.Id],
    3: [TipoEntidadPrioridadProduccion.Pais, Cliente.Pais.Id],
  }
  const LineasDetallePrioridad = criterios.flatMap(({ Name, Type, Weight, Value }) => {
    if (Value === true) return { Nombre: Name, Peso: Weight }
    // Other types fall back to id 0.
    const [tipo = 0, id = 0] = entidades[Type] ?? []
    if (!porId(Value ?? [], id)) return []
    // A weight of 20 with priority 5 counts 20 × 1.5 = 30. An entity in the list but without a
    // stored priority counts the plain 20.
    return { Nombre: Name, Peso: Weight * (1 + (prioridadDe(datos, tipo, id)?.Prioridad ?? 0) / 10) }
  })
  return {
    ...pedido,
    LineasDetallePrioridad,
    PrioridadAcumulada: sumar(LineasDetallePrioridad, ({ Peso }) => Peso),
  }
}

function faltaDeFruta(datos: Datos, pedido: Planification): MensajePropuesta[] {
  const { envasado, PedidoVenta } = lineaDelPedido(datos, pedido)
  const { Familia } = envasado.Articulo
  // Tests whether there is any stock row for the family in the order's warehouse, not whether the
  // amount covers the order.
  if (existenciasDeFamilia(datos, PedidoVenta.idAlmacen, Familia?.Id).length) return []
  return [
    { Titulo: 'Sin existencias', TextoMensaje: `No hay existencias de ${Familia?.Nombre} en el almacén.` },
    { TextoMensaje: 'Planifíquelo a mano, o desactive el criterio de stock por familia.' },
  ]
}

/** The orders, most urgent first, go in turn to the points of the lines that were sent. */
function proponer(datos: Datos, { ProductionLines, PlanningOrders, Criteria }: PlanningRequest) {
  if (!ProductionLines.length) rechazar('No hay líneas de producción en las que planificar.')
  // Lines that come without points add none, and can then leave an order without a place.
  const puntos = ProductionLines.flatMap(linea => linea.PuntosDePaletizado ?? []).map(({ Id }) =>
    lugarDelPunto(datos, Id),
  )
  const miraElStock = Criteria.some(({ Type }) => Type === STOCK_POR_FAMILIA)
  const pedidos = PlanningOrders.map(pedido => conPrioridad(datos, pedido, Criteria))
  const SuccessfulPlans: Planification[] = []
  const FailedPlans: Planification[] = []

  // The sort works on the new array from map, so the request keeps its order. Orders of equal
  // priority stay in the order in which they were sent.
  for (const pedido of pedidos.sort((a, b) => b.PrioridadAcumulada - a.PrioridadAcumulada)) {
    const parte = pedido.ParteProduccionPrevistoSalida
    const asignada = parte?.LugarProduccion
    // An order already assigned to a line may use that line's points only; an unassigned one may
    // use any.
    const posibles = puntos.filter(({ LineaProduccion }) => !asignada || LineaProduccion.Id === asignada.Id)
    const MensajesInformacion = miraElStock ? faltaDeFruta(datos, pedido) : []
    // Both reasons can apply, so this one is added to a possible stock message instead of
    // replacing it.
    if (!posibles.length)
      MensajesInformacion.push({
        Titulo: 'Sin línea',
        TextoMensaje: `Su línea, ${asignada?.Nombre}, no está entre las elegidas.`,
      })
    if (MensajesInformacion.length) {
      FailedPlans.push({ ...pedido, MensajesInformacion })
      continue
    }

    const total = pedido.CantidadPalet
    // 11 pallets become 6 and 5, while 9 stay together. With a single possible point there is
    // nothing to spread over.
    const seReparte = total >= PALES_DE_UN_PEDIDO_GRANDE && posibles.length > 1
    for (const pales of seReparte ? [Math.ceil(total / 2), Math.floor(total / 2)] : [total]) {
      // The count of plans made so far turns the wheel: with 4 made and 3 possible points, the
      // next goes to index 1. The two halves of an order thus take neighbouring entries. The list
      // cannot be empty at this point, as that case has left the loop.
      const PuntoPaletizado = posibles[SuccessfulPlans.length % posibles.length]!
      const LugarProduccion = nombreDeLinea(datos, PuntoPaletizado.LineaProduccion.Id)
      // The quantities are worked out again for the share, overriding those of the whole order
      // that were copied in.
      SuccessfulPlans.push({
        ...pedido,
        ...cantidadesDe(datos, lineaDelPedido(datos, pedido), pales),
        PuntoPaletizado,
        ParteProduccionPrevistoSalida: { Id: parte?.Id ?? 0, LugarProduccion },
      })
    }
  }
  return { SuccessfulPlans, FailedPlans }
}

export const rutasPropuesta = [
  post<PlanningRequest>('/api/Produccion/Planificador/ProponerPlanificaciones', ({ datos, body }) => ({
    ...aceptada(),
    Tag: proponer(datos, body),
  })),
]
