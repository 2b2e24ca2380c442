/*
 * Builds the planner's view of order lines, both those planned at a point and those still waiting.
 * Each view joins three layers: the order and its customer, the quantities for a given number of
 * pallets, and, when there is a production order, the parts and place of production. Both views
 * are assembled from the same helpers, so a planned row and a pending one agree in form. The ids
 * of pending rows are computed, since no record of their own stands behind them.
 */
import type { Planification } from '@tillora/common/production/planificador'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Datos } from '../../data'
import { fichaDe, lineaDe, lineaDelPunto, lineaPedidoDe, porId, puntoDe, sumar } from '../../packing/buscar'
import { idParteDe, palesSinPlanificar, registroDePlanificacion } from '../../packing/planificacion'
import { pesosDe } from '../../packing/respuestasPedido'
import type { LineaPedido, Planificacion } from '../../packing/tipos'

/**
 * The article is spread last, so a unit of its own replaces the default.
 */
export const conUnidad = (articulo: Articulo): Articulo => ({
  UnidadMedidaVentas:
    articulo.TipoArticulo === 'Producto'
      ? { Codigo: 'KG', Abreviatura: 'kg' }
      : { Codigo: 'UD', Abreviatura: 'ud.' },
  ...articulo,
})

/**
 * Picks four fields so that answers do not carry the whole stored line.
 */
export function nombreDeLinea(datos: Datos, idLinea: number) {
  const { Id, Codigo, Nombre, Almacen } = lineaDe(datos, idLinea)
  return { Id, Codigo, Nombre, Almacen }
}

export function lugarDelPunto(datos: Datos, idPunto: number) {
  const { Id, Nombre, DescripcionCorta } = puntoDe(datos, idPunto)
  return { Id, Nombre, DescripcionCorta, LineaProduccion: { Id: lineaDelPunto(datos, idPunto).Id } }
}

export function comoLineaPedido({ Id, Orden, PedidoVenta, FechaEntrega, observaciones }: LineaPedido) {
  const { Serie, Numero, Referencia, FechaSalida, Cliente } = PedidoVenta
  return {
    Id,
    Orden,
    FechaPrevistaEntrega: FechaEntrega,
    PedidoVenta: {
      Id: PedidoVenta.Id,
      Serie,
      Numero,
      Referencia,
      FechaSalida,
      FechaEntrega: PedidoVenta.FechaEntrega,
      Cliente: { Id: Cliente.Id, Codigo: Cliente.Codigo, Nombre: Cliente.Nombre },
      Observaciones: observaciones.pedido ? { Texto: observaciones.pedido } : null,
    },
  }
}

export function cantidadesDe(datos: Datos, linea: LineaPedido, pales: number) {
  const { EnvasesPorPale, Envase } = linea.envasado
  // A container without a units figure counts as one unit.
  const UnidadesPorEnvase = fichaDe(datos, Envase.Id)?.unidades ?? 1
  // For example, 3 pallets of 40 containers with 10 units each give 120 containers and 1200 units.
  return {
    CantidadPalet: pales,
    CantidadEnvasesPorPalet: EnvasesPorPale,
    NumeroEnvases: pales * EnvasesPorPale,
    UnidadesPorEnvase,
    Cantidad: pales * EnvasesPorPale * UnidadesPorEnvase,
    ...pesosDe(datos, linea, pales),
  }
}

/**
 * The quantities are for the pallets passed in, while CantidadPalesTotalesDeLaLineaPedido stays at
 * the whole order line.
 */
const comoPales = (datos: Datos, linea: LineaPedido, pales: number) => ({
  LineaPedidoVenta: comoLineaPedido(linea),
  Producto: conUnidad(linea.envasado.Articulo),
  Envase: linea.envasado.Envase,
  Marca: linea.envasado.Marca,
  Lote: { Codigo: linea.lote },
  CantidadPalesTotalesDeLaLineaPedido: linea.pales,
  ...cantidadesDe(datos, linea, pales),
})

function produccionDe(datos: Datos, linea: LineaPedido, idLinea: number) {
  const { idOrdenProduccion } = linea
  // An empty object lets callers spread the result without a test, and the row simply lacks the
  // production fields.
  if (!idOrdenProduccion) return {}
  const Id = idParteDe(linea, idLinea)
  // Until there is a cost record, the dates are undefined and the list of stretches is empty.
  const { FechaInicio, FechaFinal, tramos = [] } = porId(datos.costes, Id) ?? {}
  return {
    OrdenProduccion: { Id: idOrdenProduccion, Serie: 'OP', Numero: idOrdenProduccion },
    ParteProduccion: {
      Id,
      Serie: `PP${idLinea}`,
      Numero: idOrdenProduccion,
      ParteProduccionReal: { Id, FechaInicio, FechaFinal },
      LineasProduccion: tramos,
    },
    ParteProduccionPrevistoSalida: {
      Id,
      LugarProduccion: nombreDeLinea(datos, idLinea),
      PuntosPaletizadoProduccion: datos.planificaciones
        .filter(fila => fila.idLineaPedido === linea.Id && lineaDelPunto(datos, fila.idPunto).Id === idLinea)
        .map(({ idPunto }) => ({ Id: idPunto })),
    },
  }
}

/**
 * A registered plan shows state 1 whatever is stored in estado; otherwise the stored state
 * applies, or 0.
 */
export function comoPlanificado(datos: Datos, planificacion: Planificacion): Planification {
  const linea = lineaPedidoDe(datos, planificacion.idLineaPedido)
  const PuntoPaletizado = lugarDelPunto(datos, planificacion.idPunto)
  return {
    Id: planificacion.Id,
    IdPartesProduccionPrevistoSalidaPuntoPaletizado: planificacion.Id,
    TipoEstado: registroDePlanificacion(datos, planificacion) ? 1 : (planificacion.estado ?? 0),
    PuntoPaletizado,
    ...comoPales(datos, linea, planificacion.CantidadPalet),
    ...produccionDe(datos, linea, PuntoPaletizado.LineaProduccion.Id),
  }
}

/**
 * One for each line that has pallets of it waiting, and one without production order for the rest. They share an output
 * part, which is another one once some are planned.
 */
export function pendientesDe(datos: Datos, linea: LineaPedido): Planification[] {
  let resto = palesSinPlanificar(datos, linea)
  const planificados = sumar(datos.planificaciones, fila =>
    fila.idLineaPedido === linea.Id ? fila.CantidadPalet : 0,
  )
  // With 2 pallets planned the id grows by 2e10, so each change in the planned total yields a
  // different part id. LiberarPalesPendientes depends on this to recognise outdated requests.
  const Id = idParteDe(linea, 0) + planificados * 1e10
  const pendientes: Planification[] = []
  for (const { idLineaPedido, idLinea, pales } of datos.asignaciones) {
    if (idLineaPedido !== linea.Id || resto <= 0) continue
    const produccion = produccionDe(datos, linea, idLinea)
    pendientes.push({
      Id: linea.Id + pendientes.length * 1e7,
      ...comoPales(datos, linea, Math.min(pales, resto)),
      ...produccion,
      ParteProduccionPrevistoSalida: { ...produccion.ParteProduccionPrevistoSalida, Id },
    })
    // With 5 pallets waiting and assignments of 3 and 4, the rows hold 3 and 2. The rest drops to
    // -2, which is why the tests ask for 0 or less.
    resto -= pales
  }
  if (resto <= 0) return pendientes
  // The loose pallets get a part only once something of the order line is planned.
  const ParteProduccionPrevistoSalida = planificados ? { Id } : null
  const suelto = { Id: linea.Id + pendientes.length * 1e7, ...comoPales(datos, linea, resto) }
  return [...pendientes, { ...suelto, ParteProduccionPrevistoSalida }]
}
