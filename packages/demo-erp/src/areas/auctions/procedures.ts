/*
 * Answers the auction's named lookups from the in-memory lists. A typical handler passes a list
 * and the typed `filtro` to `filtrar`, then narrows the result by the ids among its parameters.
 * Stored records that hold ids are first turned into full answers by the functions of
 * `respuestas`.
 */
import type { Datos } from '../../data'
import { articulosDeTipo, porId } from '../../packing/buscar'
import { filtrar, type Llamada, type Procedimientos } from '../../procedure'
import {
  comoArticulo,
  comoCliente,
  comoCorredor,
  comoListin,
  comoPartida,
  lineasDePartida,
} from './respuestas'

/**
 * Batch number 1234 is padded to 0001234 by `comoPartida` and gives 1002000012341.
 */
const codigoDeBarras = (partida: ReturnType<typeof comoPartida>) =>
  `10020${partida.IdentificadorUnicoCodigoBarras}1`

/** All, or with `cb:` the one of a label or a number. */
const partidasCon = (datos: Datos, filtro: string, entradas = datos.entradasSubasta) => {
  // `cb:1234` splits into the prefix `cb` and the code `1234`. An empty code keeps all entries,
  // while a code without the `cb` prefix matches none.
  const [, prefijo, codigo] = /^(?:(\w+):)?(.*)$/.exec(filtro) ?? []
  return entradas
    .map(entrada => comoPartida(datos, entrada))
    .filter(
      partida =>
        !codigo || (prefijo === 'cb' && [`${partida.Numero}`, codigoDeBarras(partida)].includes(codigo)),
    )
}

const numeroDe = ({ parametro }: Llamada, name: string) => Number(parametro(name))

/**
 * Makes a handler for one article type, so that pallets and packages share the same search.
 */
const deTipo =
  (tipo: string) =>
  ({ datos, parametro }: Llamada) =>
    filtrar(articulosDeTipo(datos, tipo), parametro('filtro'))

/**
 * `joinAreas` stores these by lower-case name and throws on a repeat, so two names must differ in
 * more than case, across all areas.
 */
export const procedimientos: Procedimientos = {
  // The typed text is compared with the sale number, handed over as `Codigo`.
  APPTILLORA_VentasXCentroSubastaXCampanya: llamada =>
    filtrar(llamada.datos.ventasSubasta, llamada.parametro('filtro'), ({ NumeroVenta }) => ({
      Codigo: `${NumeroVenta}`,
    })).filter(
      ({ CentroSubasta, idCampanya }) =>
        CentroSubasta?.Id === numeroDe(llamada, 'idCentroSubasta') &&
        idCampanya === numeroDe(llamada, 'idCampanya'),
    ),

  // The text is tried on the articles first. When it finds none, it is read as a batch label, so
  // `cb:1234` leads to the article of that batch; a batch whose article is not in the auction adds
  // nothing.
  APPTILLORA_ArticulosVentaPDA({ datos, parametro }) {
    const articulos = datos.articulosSubasta.map(({ Id }) => comoArticulo(datos, Id))
    const porNombre = filtrar(articulos, parametro('filtro'))
    return porNombre.length
      ? porNombre
      : partidasCon(datos, parametro('filtro')).flatMap(
          ({ Articulo }) => porId(articulos, Articulo?.Id ?? 0) ?? [],
        )
  },

  APPTILLORA_PartidasPdtesVenta(llamada) {
    const { datos, parametro } = llamada
    // With the parameter set, the list is empty and excludes no batch. Otherwise a batch with a
    // line in another sale's listing drops out below.
    const deOtrasVentas = numeroDe(llamada, 'PermitirVenderPartidasMultiplesVentas')
      ? []
      : datos.listines.filter(({ idVenta }) => idVenta !== numeroDe(llamada, 'idVenta'))
    const entradas = datos.entradasSubasta.filter(
      ({ idAlmacen, idPartida }) =>
        idAlmacen === numeroDe(llamada, 'idAlmacen') && !lineasDePartida(deOtrasVentas, idPartida).length,
    )
    // `Envases` is what all listings together have left, so a batch that is sold out is no longer
    // offered.
    return partidasCon(datos, parametro('filtro'), entradas).filter(
      ({ Articulo, Envases }) => Articulo?.Id === numeroDe(llamada, 'idArticulo') && Envases > 0,
    )
  },

  // Returns the sale's listings that contain the batch, whole, with their lines of other batches
  // too.
  APPTILLORA_PartidasEnUsoxVenta: llamada =>
    llamada.datos.listines
      .filter(
        listin =>
          listin.idVenta === numeroDe(llamada, 'idVenta') &&
          lineasDePartida([listin], numeroDe(llamada, 'idPartida')).length,
      )
      .map(listin => comoListin(llamada.datos, listin)),

  APPTILLORA_ClientesSubastasXIdGrupoEmpresarialActividad(llamada) {
    const { datos, parametro } = llamada
    // A known broker limits the search to their own customers; without one, all buyers are
    // searched.
    const ids =
      porId(datos.corredores, numeroDe(llamada, 'idCorredor'))?.idsCliente ??
      datos.compradores.map(({ Id }) => Id)
    return filtrar(
      ids.map(id => comoCliente(datos, id)),
      parametro('filtro'),
    )
  },

  APPTILLORA_CorredoresXIdGrupoEmpresarialActividad(llamada) {
    const idCliente = numeroDe(llamada, 'idCliente')
    // A customer id of 0 keeps all brokers.
    const suyos = llamada.datos.corredores.filter(
      ({ idsCliente }) => !idCliente || idsCliente.includes(idCliente),
    )
    return filtrar(suyos.map(comoCorredor), llamada.parametro('filtro'), ({ Codigo, NombreAuxiliar }) => ({
      Codigo,
      Nombre: NombreAuxiliar,
    }))
  },

  // Prices are stored as bare numbers, so their ids are positions from 1: prices 1.2 and 1.5
  // become ids 1 and 2. An unknown article gives an empty list.
  APPTILLORA_PreciosVenta: llamada =>
    (porId(llamada.datos.articulosSubasta, numeroDe(llamada, 'idArticulo'))?.precios ?? []).map(
      (PrecioFunc, n) => ({ Id: n + 1, PrecioFunc }),
    ),

  APPTILLORA_CausasSVXIdGrupoEmpresarial: ({ datos }) => datos.causasSinVender,

  APPTILLORA_CortesSubastaXIdGrupoEmpresarial: ({ datos, parametro }) =>
    filtrar(datos.cortesSubasta, parametro('filtro')),

  // State 1 is a firm order; others are not offered.
  APPTILLORA_BusquedaPedidoVentaClienteEnFirme: llamada =>
    filtrar(llamada.datos.pedidos, llamada.parametro('filtro'), ({ Numero, Referencia }) => ({
      Codigo: `${Numero}`,
      Nombre: Referencia,
    })).filter(
      ({ Cliente, EstadoPedido }) => Cliente.Id === numeroDe(llamada, 'Id_Cliente') && EstadoPedido === 1,
    ),

  // An entry without a customer suits any customer, and an `Id_Envase` of 0 accepts any package.
  APPTILLORA_BusquedaConfeccionCliente: llamada =>
    filtrar(llamada.datos.confecciones, llamada.parametro('filtro'))
      .filter(
        ({ Cliente, Producto }) =>
          Producto.Id === numeroDe(llamada, 'Id_Articulo') &&
          (!Cliente || Cliente.Id === numeroDe(llamada, 'Id_Cliente')),
      )
      .filter(({ Envase }) => [0, Envase.Id].includes(numeroDe(llamada, 'Id_Envase'))),

  APPTILLORA_BusquedaArticuloPalet: deTipo('0'),

  APPTILLORA_BusquedaArticuloEnvase: deTipo('1'),

  APPTILLORA_BusquedaFormulacionArticulo: llamada =>
    filtrar(llamada.datos.formulaciones, llamada.parametro('filtro')).filter(({ idEnvase }) =>
      [0, idEnvase].includes(numeroDe(llamada, 'Id_Envase')),
    ),
}
