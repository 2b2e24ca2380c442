/*
 * Read-only procedures about pallets, their boxes and the order lines behind them. Each takes its
 * arguments by name through parametro and answers with a list of rows, where an empty list stands
 * for nothing found or for a plain no. Numbers are converted here before they are compared with
 * ids.
 */
import type { ElementoPaleEnProduccion } from '@tillora/common/traceability/paletizado'
import { cajasDelPale, idsDe, paleDe, partidaDe, porId, registroEn, sumar } from '../../../packing/buscar'
import { actividadesDeCaja } from '../../../packing/cajas'
import { envasesDe } from '../../../packing/existencias'
import { comoUnidad, ultimosPales } from '../../../packing/respuestasPale'
import { esGenerico, volcadosEnUso } from '../../../packing/volcados'
import type { Procedimientos } from '../../../procedure'

/**
 * In the first procedure, points without a pallet in progress are left out, so the answer can be
 * shorter than the list asked for. A serial number 43101 goes out as 00043101, and one of eight or
 * more characters is unchanged.
 */
export const procedimientosPales: Procedimientos = {
  /** For the cards of the points: it knows no brand, and fills up the pallets' numbers. */
  APPTRAZABILIDAD_PalesActivosXPuntosPaletizado: ({ datos, parametro }) =>
    idsDe(parametro('IdsPuntosPaletizado'))
      .flatMap(idPunto => registroEn(datos, idPunto) ?? [])
      .map(({ idPunto, idPale, envasado: { Marca, ...envasado } }): ElementoPaleEnProduccion => ({
        PuntoPaletizadoRegistro: {
          PuntoPaletizado: { Id: idPunto },
          ArticuloNumeroSerie: { NumeroSerie: paleDe(datos, idPale).NumeroSerie.padStart(8, '0') },
        },
        TipoEnvasadoElementoProduccion: envasado,
      })),

  APPTRAZABILIDAD_UltimosArticuloNumeroSerieConfeccionados: ({ datos, parametro }) =>
    ultimosPales(
      datos,
      Number(parametro('idPuntoPaletizado')),
      Number(parametro('numeroRegistrosMostrar')),
    ).map(pale => comoUnidad(datos, pale)),

  APPTILLORA_RegistrosActividadXArticuloElaborado: ({ datos, parametro }) =>
    actividadesDeCaja(datos, Number(parametro('idArtElaborado'))),

  // Counts the boxes made for each order line, 0 included. A pallet whose stock shows no boxes yet
  // is counted by the boxes linked to it: one with 96 in stock and another with none but 12 linked
  // give 108.
  APPTILLORA_ArticulosElaboradosXLineaPedidoVenta: ({ datos, parametro }) =>
    idsDe(parametro('idLPV')).map(Id => ({
      Id,
      EnvasesConfeccionados: sumar(
        datos.pales.filter(({ idLineaPedido }) => idLineaPedido === Id),
        pale => envasesDe(pale) || cajasDelPale(datos, pale.Id).length,
      ),
    })),

  APPTillora_LeerClienteXPedidoVenta({ datos, parametro }) {
    // One line is enough, since the customer is read from its order. An order without lines
    // therefore gives an empty list.
    const linea = datos.lineasPedido.find(
      ({ PedidoVenta }) => PedidoVenta.Id === Number(parametro('@IdPedido')),
    )
    return linea?.PedidoVenta.Cliente ? [linea.PedidoVenta.Cliente] : []
  },

  APPTrazabilidad_ArticuloTieneFamiliaGenericaSinFormulacion({ datos, parametro }) {
    const producto = porId(datos.lineasPedido, Number(parametro('Id_LineaPedidoVenta')))?.envasado.Articulo
    // The product comes back only if both conditions hold: a generic family and no composition.
    return producto && esGenerico(datos, producto) && !producto.Composicion ? [producto] : []
  },

  APPTrazabilidad_ListaArticulosPrevistosFamiliaGenericaPedido({ datos, parametro }) {
    const linea = porId(datos.lineasPedido, Number(parametro('Id_LineaPedidoVenta')))
    // Follows the order line to the points where it is planned, and from there to the batches in
    // use. An unknown line matches no plan, so the result is empty.
    const ids = datos.planificaciones
      .flatMap(({ idPunto, idLineaPedido }) =>
        idLineaPedido === linea?.Id ? volcadosEnUso(datos, idPunto, linea.envasado.Articulo) : [],
      )
      .map(({ idPartida }) => partidaDe(datos, idPartida).Articulo?.Id)
    // Filtering the catalogue gives each article once, even if several dumps carry it.
    return datos.articulos.filter(({ Id }) => ids.includes(Id))
  },
}
