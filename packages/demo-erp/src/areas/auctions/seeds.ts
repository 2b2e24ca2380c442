/*
 * Fills the in-memory data with a small auction. The master rows go in first: sales, produce,
 * buyers, brokers and lookup lists. Goods are then entered as lots, and some of them are sold into
 * the sale that falls on the current day. The order matters, because a sale looks up its broker
 * among the rows already pushed and needs the lot id that the entry step returns. A packing order
 * for one of the buyers closes the seed.
 */
import { TipoBloqueo, TipoBloqueoEntidad, TipoVentaBloqueo } from '@tillora/common/enums'
import { TipoComponentePersonalizacion } from '@tillora/common/personalizacion'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Datos } from '../../data'
import { enDias } from '../../packing/fechas'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { articulo, ENVASES, MARCAS, PALETS } from '../../packing/seeds/articulos'
import { cliente, CLIENTES } from '../../packing/seeds/clientes'
import { confeccion, envasado } from '../../packing/seeds/confecciones'
import { partida } from '../../packing/seeds/partidas'
import { crearListin, repartir } from './listines'
import { VENDEDOR } from './respuestas'
import type { Listin } from './records'

const CENTRO_SUBASTA = { Id: 50001 }
const HORTALIZAS = { Id: 50001, Codigo: 'HOR', Nombre: 'Hortalizas de subasta' }

const hortaliza = (Id: number, Codigo: string, Nombre: string, resto?: Partial<Articulo>) =>
  articulo('Producto')(Id, Codigo, Nombre, Nombre, { Familia: HORTALIZAS, PrecisionCantidades: 1, ...resto })

export const HORTALIZA = {
  tomate: hortaliza(50001, 'TOM', 'Tomate pera'),
  pimiento: hortaliza(50002, 'PIM', 'Pimiento italiano verde'),
  sandia: hortaliza(50003, 'SAN', 'Sandía rayada numerada', { PeticionNumeroSerie: true }),
  berenjena: hortaliza(50004, 'BER', 'Berenjena larga'),
}

export const COMPRADOR = {
  bernal: cliente(50001, 'Hortofrutícola Bernal, S.L.', null, []),
  ortega: cliente(50002, 'Verduras Ortega, S.A.', null, []),
  pastor: cliente(50003, 'Exportaciones Pastor, S.L.', null, []),
  soler: cliente(50004, 'Puesto Soler', null, []),
}

/**
 * Must equal the Id that `venta` gives to sale 12, the one dated with offset 0: 50000 + 12 =
 * 50012. Renumbering that sale would leave the seeded sales pointing at an Id with no row.
 */
export const ID_VENTA = 50012

const { tomate, pimiento, sandia, berenjena } = HORTALIZA
const { bernal, ortega, pastor, soler } = COMPRADOR

function sembrarMaestros(datos: Datos) {
  // Derives the Id from the sale number, so 13 becomes 50013 and 120 becomes 50120. Numbers must
  // differ within the seed.
  const venta = (
    NumeroVenta: number,
    dias: number,
    Bloqueo: TipoVentaBloqueo = TipoVentaBloqueo.SinBloquear,
  ) => ({
    Id: 50000 + NumeroVenta,
    NumeroVenta,
    Fecha: enDias(dias, '09:00'),
    Bloqueo,
    CentroSubasta: CENTRO_SUBASTA,
    idCampanya: 1,
  })
  datos.ventasSubasta.push(venta(120, -1, TipoVentaBloqueo.BloqueoGeneral), venta(12, 0), venta(13, 1))
  // Changes the environment of the users already present, so they have to be seeded before this
  // runs. They all share the one CENTRO_SUBASTA object with the sales.
  for (const { Entorno } of datos.usuarios)
    Object.assign(Entorno, { Vendedor: VENDEDOR, CentroSubasta: CENTRO_SUBASTA })
  datos.personalizaciones.push({
    Formulario: 'FrmAuctionsOperations',
    Componentes: [],
    operacion: {
      TipoComponente: TipoComponentePersonalizacion.Flag,
      Nombre: 'Personas autorizadas',
      Valor: 'Ext069',
    },
  })

  datos.familias.push(HORTALIZAS)
  datos.articulos.push(...Object.values(HORTALIZA))
  // The rows carry the article's own Id, which ties them to the articles pushed just above. The
  // aubergine has no prices and a block with its reason, while the prices used in the sales
  // further down all come from these lists.
  datos.articulosSubasta.push(
    { Id: tomate.Id, precios: [0.4, 0.45, 0.5, 0.55, 0.58] },
    { Id: pimiento.Id, precios: [0.95, 1.05, 1.15, 1.25] },
    { Id: sandia.Id, precios: [0.25, 0.29, 0.33] },
    {
      Id: berenjena.Id,
      precios: [],
      Bloqueos: [{ TipoBloqueo: TipoBloqueo.Bloqueo, Motivo: 'Pendiente del análisis de residuos.' }],
    },
  )

  const { northgate, polder, roca } = CLIENTES
  datos.clientes.push(...Object.values(COMPRADOR))
  // Buyers reuse the customer's Id. Five have no restriction, one carries a warning and one a full
  // block, so both kinds of `TipoBloqueoEntidad` have an example.
  datos.compradores.push(
    ...[bernal, ortega, northgate, polder, roca].map(({ Id }) => ({ Id })),
    {
      Id: pastor.Id,
      BloqueosPorProceso: [{ TipoBloqueo: TipoBloqueoEntidad.Aviso, Motivo: 'Paga al contado.' }],
    },
    {
      Id: soler.Id,
      BloqueosPorProceso: [{ TipoBloqueo: TipoBloqueoEntidad.Bloqueo, Motivo: 'Sin aval para la subasta.' }],
    },
  )
  // One number yields every key: 2 gives Id 50002, code K2 and an authorised person with Id 50102.
  // The offset of 100 keeps people and brokers apart while n stays below 100.
  const corredor = (
    n: number,
    NombreAuxiliar: string,
    autorizado: string,
    ...clientes: { Id: number }[]
  ) => ({
    Id: 50000 + n,
    Codigo: `K${n}`,
    NombreAuxiliar,
    idsCliente: clientes.map(({ Id }) => Id),
    autorizados: [{ Id: 50100 + n, NombreSujeto: autorizado }],
  })
  // The customer `pastor` is listed under brokers 2 and 3, so a customer does not determine a
  // single broker.
  datos.corredores.push(
    corredor(1, 'Corredurías Amat', 'Rosa Amat', bernal),
    corredor(2, 'Julián Prats', 'Julián Prats', ortega, pastor, soler),
    corredor(3, 'Agencia Poniente', 'Inés Vidal', pastor, northgate, polder, roca),
  )

  // Relies on `map` passing the index as second argument, so the first name gets 50001. Both lists
  // below start from that same Id, which is harmless only because they go to separate tables.
  const conNombre = (Nombre: string, n: number) => ({ Id: 50001 + n, Nombre })
  datos.causasSinVender.push(
    ...['Sin comprador', 'Retirado por el agricultor', 'Mala calidad'].map(conNombre),
  )
  datos.cortesSubasta.push(...['Primer corte', 'Segundo corte', 'Destrío'].map(conNombre))
  datos.formulaciones.push({
    Id: 50001,
    Codigo: 'ETQ',
    Nombre: 'Cajón con etiqueta de origen',
    idEnvase: ENVASES.cajon.Id,
  })
}

export function sembrar(datos: Datos) {
  sembrarMaestros(datos)

  function entrar(
    numero: number,
    de: Articulo,
    unidades: number[],
    kilosPorEnvase: number,
    envase = ENVASES.cajon,
  ) {
    // The copy replaces the lot's entry packaging with the one given here, leaving the object that
    // `partida` returned untouched.
    const nueva = { ...partida(numero, de), IdEnvaseEntrada: envase.Id }
    datos.partidas.push(nueva)
    datos.entradasSubasta.push({
      idPartida: nueva.Id,
      idAlmacen: 1,
      Fecha: enDias(0, '06:30'),
      kilosPorEnvase,
      unidades,
    })
    // The Id is what `vender` needs. As an argument it is evaluated first, so the lot and its
    // entry exist before the sale is built.
    return nueva.Id
  }
  function vender(idPartida: number, bultos: number, valores: Pick<Listin, 'idArticulo'> & Partial<Listin>) {
    // Takes the broker's first authorised person. Without a matching broker the value is null, not
    // undefined.
    const Autorizado = datos.corredores.find(({ Id }) => Id === valores.idCorredor)?.autorizados[0] ?? null
    // `valores` is spread last, so a caller can override the sale, the authorised person or the
    // lines as well as set the price and the customer.
    crearListin(datos, {
      idVenta: ID_VENTA,
      Autorizado,
      lineas: repartir(datos, 0, idPartida, bultos),
      ...valores,
    })
  }
  const deBernal = { idCliente: bernal.Id, idCorredor: 50001 }
  const deOrtega = { idCliente: ortega.Id, idCorredor: 50002 }

  // The three groups add up to 4 + 6 + 2 = 12, so this sale takes the whole lot. The next one
  // takes 20 of 30 and leaves 10.
  vender(entrar(5001, tomate, [4, 6, 2], 18.5), 12, { idArticulo: tomate.Id, Precio: 0.55, ...deBernal })
  vender(entrar(5002, tomate, [30], 19), 20, { idArticulo: tomate.Id, Precio: 0.58, ...deOrtega })
  entrar(5003, tomate, [10], 20)
  entrar(5004, tomate, [24, 24], 18)
  entrar(5005, tomate, [2], 290, ENVASES.palot)
  vender(entrar(5011, pimiento, [16], 12.5), 16, {
    idArticulo: pimiento.Id,
    Precio: 1.25,
    EstadoListin: 1,
    ...deBernal,
  })
  entrar(5012, pimiento, [40], 12)
  vender(entrar(5021, sandia, [3], 310, ENVASES.palot), 1, {
    idArticulo: sandia.Id,
    Precio: 0.33,
    ...deOrtega,
  })

  // The same pack goes to both the customer's packing specification and the order line, so the
  // order refers to something the customer has registered.
  const enCajon = envasado(50001, tomate, ENVASES.cajon, PALETS.campo, MARCAS.laVega, 16)
  datos.confecciones.push(confeccion(enCajon, bernal))
  anadirLinea(datos, crearPedido(datos, bernal, { Referencia: 'Subasta de hoy' }), enCajon, 1)
}
