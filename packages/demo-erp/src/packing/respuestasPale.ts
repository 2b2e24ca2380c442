/*
 * Turns stored pallets and the registers of points into the shapes that callers get back. While a
 * pallet has a register, the point and packaging of that register go before the pallet's own. Only
 * a reopened pallet with an order line brings its planned order along, which is built on
 * `comoPedidoPlanificado` and then corrected for what the pallet still holds.
 */
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { PaleConfeccionado, PaleSinPedidoPlanificado } from '@tillora/common/traceability/paletizado'
import type { Casa } from './seeds'
import { paleDe, porId, puntoDe, registroDelPale } from './buscar'
import { articulosElaboradosDe } from './cajas'
import { envasesDe, esMixto, kilosDe, pesoBrutoDe } from './existencias'
import { planificacionEn } from './planificacion'
import { comoLineaPedidoVenta, comoPedidoPlanificado } from './respuestasPedido'
import type { Pale, Registro } from './tipos'

/**
 * The options leave out the contents and the order, but the counts and weights still come from the
 * whole pallet.
 */
export function comoUnidad(
  casa: Casa,
  pale: Pale,
  { existencias = true, pedido = true, cajas = false } = {},
): UnidadContenedora {
  const { Id, NumeroSerie, CodigoBarrasPale, FechaFabricacion, Ubicacion } = pale
  const lineaPedido = pedido ? porId(casa.lineasPedido, pale.idLineaPedido) : undefined
  return {
    Id,
    NumeroSerie,
    CodigoBarrasPale,
    FechaFabricacion,
    Ubicacion,
    Existencias: existencias ? pale.Existencias : [],
    ArticulosElaborados: cajas ? articulosElaboradosDe(casa, Id) : [],
    PedidoVenta: lineaPedido?.PedidoVenta ?? null,
    LineaPedidoVentaOrigen: lineaPedido ? comoLineaPedidoVenta(casa, lineaPedido) : null,
    Mixta: esMixto(pale),
    CantidadEnvases: envasesDe(pale),
    CantidadProducto: kilosDe(pale),
    PesoBruto: pesoBrutoDe(pale),
  }
}

/** Newest first. Asked for none, the ERP sends ten. */
export const ultimosPales = (casa: Casa, idPunto: number, cuantos: number) =>
  casa.pales
    .filter(pale => pale.idPunto === idPunto && !registroDelPale(casa, pale.Id))
    .slice(-(cuantos || 10))
    .reverse()

/**
 * With a register the container count is its `EnvasesPorPale`. Without one it is what the pallet
 * holds, and an empty pallet gives null, not 0.
 */
export function comoPaleConfeccionado(casa: Casa, pale: Pale): PaleConfeccionado {
  const registro = registroDelPale(casa, pale.Id)
  const linea = porId(casa.lineasPedido, pale.idLineaPedido)
  const envasado = registro?.envasado ?? pale.envasado
  return {
    Id_NumeroSerie: pale.Id,
    NumeroSerie: pale.NumeroSerie,
    Codigo_PuntoPaletizado: puntoDe(casa, registro?.idPunto ?? pale.idPunto).Codigo,
    NombreProducto: envasado?.Articulo.Nombre ?? '',
    FechaFabricacion_NumeroSerie: pale.FechaFabricacion,
    PedidoVenta_NombreCliente: linea?.PedidoVenta.Cliente?.Nombre ?? null,
    PedidoVenta_Serie: linea?.PedidoVenta.Serie ?? null,
    PedidoVenta_Numero: linea?.PedidoVenta.Numero ?? null,
    PedidoVenta_Orden: linea?.Orden ?? null,
    NroEnvases: registro?.envasado.EnvasesPorPale ?? (envasesDe(pale) || null),
    PaleReabierto: registro?.reabierto ?? false,
  }
}

/** The order of a reopened pallet, which need not be planned at this point or anywhere. */
function pedidoDeOrigen(casa: Casa, { idPunto, envasado }: Registro, pale: Pale) {
  const { idLineaPedido } = pale
  // Compares the objects, not their contents: the register has to share the pallet's own
  // `envasado` until it is edited, and an equal copy would count as edited.
  const isEdited = envasado !== pale.envasado
  // Used when no plan is found, and not stored. `Id` 0 is also what `comoPedidoPendiente` reports,
  // and the count of 1 gives the containers of a single pallet.
  const planificacion = planificacionEn(casa, idPunto, idLineaPedido) ?? {
    Id: 0,
    idPunto,
    idLineaPedido,
    Orden: 1,
    CantidadPalet: 1,
  }
  // The spread comes first so that the fields below it win. `registroDePlanificacion` skips
  // reopened registers, so the spread brings the packaging of the order line.
  return {
    ...comoPedidoPlanificado(casa, planificacion),
    MensajesInformacion: [],
    // Until it is edited, with the containers that the pallet still has.
    TipoEnvasadoElementoProduccion: isEdited ? envasado : { ...envasado, EnvasesPorPale: envasesDe(pale) },
  }
}

/**
 * For a reopened pallet the unit and its origin are the same object. `Cantidad` comes from the
 * packaging, not from what is on the pallet.
 */
export function comoPaleEnProduccion(casa: Casa, registro: Registro): PaleSinPedidoPlanificado {
  const pale = paleDe(casa, registro.idPale)
  const unidad = comoUnidad(casa, pale, { existencias: false, pedido: false })
  return {
    PuntoPaletizadoRegistro: {
      Id: registro.Id,
      PuntoPaletizado: puntoDe(casa, registro.idPunto),
      ArticuloNumeroSerie: unidad,
      ArticuloNumeroSerieOrigen: registro.reabierto ? unidad : null,
      Cantidad: registro.envasado.EnvasesPorPale,
    },
    TipoEnvasadoElementoProduccion: registro.envasado,
    InformacionPedidoOrigen:
      registro.reabierto && pale.idLineaPedido ? pedidoDeOrigen(casa, registro, pale) : null,
  }
}
