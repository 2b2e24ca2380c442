/*
 * Finishes pallets whose contents the operator has typed in as goods, without scanning boxes, both
 * new ones and ones being reworked. Both routes share prepararCarga, which works in two steps: it
 * first checks point, goods and quantities, and then hands back a function that loads and finishes
 * a given pallet. Keeping the steps apart lets a route refuse bad goods before it creates a pallet
 * or touches the plan. Labels for a batch are only noted in the data.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { Casa } from '../../../packing/seeds'
import { articuloDe, lineaPedidoDe, partidaDe, porId, puntoDe, siguienteId } from '../../../packing/buscar'
import { cargar, envasesDe, existenciasDe } from '../../../packing/existencias'
import { crearPale, darPorHecho, paleDisponible } from '../../../packing/pales'
import { comprobarReservas, descontarPale } from '../../../packing/planificacion'
import { comoUnidad } from '../../../packing/respuestasPale'
import type { Pale } from '../../../packing/tipos'
import { aceptada, below, get, post, rechazar } from '../../../route'

/** Checks the goods before anything is changed, and gives the step that puts them on a pallet. */
function prepararCarga(
  casa: Casa,
  idPunto: number,
  tipoPale: Articulo,
  incluidas: MercanciaIncluidaEnPale[] | null,
) {
  const punto = puntoDe(casa, idPunto)
  // A null body counts as no goods and is refused below. Looking up product, packaging and batch
  // here means an unknown one stops the request early.
  const mercancias = (incluidas ?? []).map(({ TipoEnvasado, Partida, CantidadEnvases, CantidadKilos }) => ({
    Producto: articuloDe(casa, TipoEnvasado.Articulo.Id, 'Producto'),
    Envase: articuloDe(casa, TipoEnvasado.Envase.Id, 'Envase'),
    Partida: partidaDe(casa, Partida?.Id),
    envases: Number(CantidadEnvases),
    kilos: Number(CantidadKilos),
  }))
  // The first item stands for the whole pallet: its product, packaging and brand describe it, and
  // its family is the one the others are compared with.
  const [primera, incluida] = [mercancias[0], incluidas?.[0]]
  if (!primera || !incluida) rechazar('El palé no tiene mercancía.')
  // Boxes or kilos may be 0, but not both: 0 boxes and 250 kilos pass, 0 and 0 do not. A quantity
  // that is not a number fails too, since its comparisons are false.
  if (!mercancias.every(({ envases, kilos }) => envases >= 0 && kilos >= 0 && envases + kilos > 0))
    rechazar('Las cantidades de la mercancía no son válidas.')
  // Mixed means different families, so two products of the same family pass at any point.
  if (
    !punto.AdmiteMixtos &&
    mercancias.some(({ Producto }) => Producto.Familia?.Id !== primera.Producto.Familia?.Id)
  )
    rechazar('El punto de paletizado no admite palés mixtos.')
  // The location is read from the first item, and when none is found the point's default is used
  // at the end.
  const ubicacion = porId(casa.ubicaciones, incluida.PuntoDePaletizado.UbicacionPalesProducidos?.Id ?? 0)

  // Loading comes first because EnvasesPorPale is counted from what the pallet then holds.
  return (pale: Pale) => {
    cargar(casa, pale, tipoPale, mercancias)
    // The old brand is read before the description is replaced, so a reworked pallet keeps it when
    // the goods name none.
    pale.envasado = {
      Id: siguienteId(casa),
      Articulo: primera.Producto,
      Envase: primera.Envase,
      Pale: tipoPale,
      Marca: incluida.TipoEnvasado.Marca ?? pale.envasado?.Marca ?? null,
      EnvasesPorPale: envasesDe(pale),
    }
    darPorHecho(casa, pale, idPunto, ubicacion ?? punto.UbicacionDefectoPalesProducidos)
    return aceptada(comoUnidad(casa, pale))
  }
}

export const rutasMultipunto = below('/api/Trazabilidad/Paletizado', [
  post<MercanciaIncluidaEnPale[]>(
    '/FinalizarPaleConInformacionDeExistencias',
    ({ datos, query, numero, body }) => {
      const [idPunto, idLineaPedido] = [numero('idPuntoPaletizado'), numero('idLineaPedidoVenta')]
      // Checks the goods only. The pallet does not exist until the last line of this handler.
      const cargarEn = prepararCarga(
        datos,
        idPunto,
        articuloDe(datos, numero('idArticuloTipoPale'), 'Palet'),
        body,
      )
      // An idLineaPedidoVenta of 0 means a pallet for no order, which leaves the plan alone.
      if (idLineaPedido) {
        const linea = lineaPedidoDe(datos, idLineaPedido)
        if (linea.PedidoVenta.Id !== numero('idPedidoVenta')) rechazar('La línea no pertenece al pedido.')
        if (query.verificarReservaDePalesAntesDeGeneraNuevoPaleDePedido === 'true')
          comprobarReservas(datos, linea)
        // Taken off the plan after the order and, if asked for, the reservations have been
        // checked, so a refusal there leaves the plan as it was.
        descontarPale(datos, idPunto, idLineaPedido)
      }
      return cargarEn(crearPale(datos, { idLineaPedido }))
    },
  ),

  get('/ExistenciasDeUnPaleParaRetrabajo', ({ datos, numero }) =>
    aceptada(comoUnidad(datos, paleDisponible(datos, numero('idArticuloNumeroSerie')))),
  ),

  post<MercanciaIncluidaEnPale[]>(
    '/FinalizarPaleRetrabajoConInformacionDeExistencias',
    ({ datos, numero, body }) => {
      const pale = paleDisponible(datos, numero('idAnsRetrabajado'))
      // The request names no pallet type, so it is taken from the pallet's own stock, before the
      // new goods are loaded.
      const { Articulo } = existenciasDe(pale, 'Palet')[0] ?? rechazar('El palé no tiene tipo de palé.')
      return prepararCarga(datos, numero('idPuntoPaletizado'), Articulo, body)(pale)
    },
  ),

  get('/ImprimirEtiquetaIncluirPartidaEnPaleDePuntoPaletizado', ({ datos, numero }) => {
    // Going through partidaDe makes sure the batch exists before a label is noted for it.
    const idPartida = partidaDe(datos, numero('idPartida')).Id
    const etiqueta = { idPartida, envases: numero('cantidadEnvases'), kilos: numero('cantidadKilos') }
    datos.etiquetas.push(etiqueta)
    return aceptada(etiqueta)
  }),
])
