/*
 * Seeds a client, articles and orders that between them cover the special cases of the sales
 * screens: composed articles, each type of block, mixed pallets, text lines and several order
 * states. Clients and articles are stored first, then packs and habitual packs, then the orders.
 * Each seeded order and product line gets a companion sales row under the same id, as a saved one
 * would.
 */
import { TipoBloqueo } from '@tillora/common/enums'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Datos } from '../../data'
import { siguienteId } from '../../packing/buscar'
import { enDias } from '../../packing/fechas'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { envase, ENVASES, FAMILIAS, MARCAS, PALETS, producto, PRODUCTOS } from '../../packing/seeds/articulos'
import { cliente, CLIENTES } from '../../packing/seeds/clientes'
import { confeccion, envasado, ENVASADOS } from '../../packing/seeds/confecciones'
import type { Cliente, Pedido } from '../../packing/tipos'
import { UNIDADES } from './records'

const ID_SUJETO_DEMO = 901

/**
 * Has two addresses, which the habitual packs below rely on to show different destinations.
 */
const ALBUFERA = cliente(48001, 'Comercial Albufera, S.L.', null, [
  ['Nave de Silla', 'Camí del Port 8, Silla'],
  ['Nave de Gandia', 'Polígono Alcodar 14, Gandia'],
])

/**
 * The three components are packaging, product and pallet, in that `Orden`. Only the first carries
 * a quantity, and `CantidadVariable` says whether that quantity may differ.
 */
const compuesto = (
  Id: number,
  Codigo: string,
  Nombre: string,
  Cantidad: number,
  CantidadVariable: boolean,
): Articulo => ({
  ...producto(Id, Codigo, Nombre, Nombre, FAMILIAS.generica),
  PeticionNumeroSerie: true,
  Marca: MARCAS.solDeRibera,
  Composicion: {
    Componentes: [
      { Orden: 1, Componente: { ...ENVASES.plegable, TipoArticulo: '1' }, Cantidad, CantidadVariable },
      { Orden: 2, Componente: { ...PRODUCTOS.zumo, TipoArticulo: '2' }, Nombre },
      { Orden: 3, Componente: { ...PALETS.ingles, TipoArticulo: '0' } },
    ],
  },
})

/**
 * Covers the three kinds of block, a warning, a full block and out of use, next to a fixed and a
 * variable composition. `fino` also asks for three decimals in its prices.
 */
const ARTICULOS = {
  fijo: compuesto(48001, 'SALF', 'Salustiana en bolsa, palé cerrado', 60, false),
  variable: compuesto(48002, 'SALV', 'Salustiana en bolsa, palé abierto', 48, true),
  fino: {
    ...producto(48003, 'KUMQ', 'Kumquat extra', 'Kumquat', FAMILIAS.generica),
    PrecisionPrecios: 3,
    Bloqueos: [{ TipoBloqueo: TipoBloqueo.Aviso, Motivo: 'Quedan pocas existencias.' }],
  },
  bloqueado: {
    ...producto(48004, 'BERG', 'Bergamota extra', 'Bergamota', FAMILIAS.generica),
    Bloqueos: [{ TipoBloqueo: TipoBloqueo.Bloqueo, Motivo: 'Fuera de temporada.' }],
  },
  retirado: {
    ...envase(48005, 'BJ3', 'Bandeja de 3 kg', 'Bandeja 3 kg', 3),
    Bloqueos: [{ TipoBloqueo: TipoBloqueo.FueraDeUso, Motivo: 'El proveedor ya no la fabrica.' }],
  },
}

export function sembrar(datos: Datos) {
  datos.clientes.push(ALBUFERA)
  datos.articulos.push(...Object.values(ARTICULOS))
  const { limon, navelina, clemenvilla, laneLate, pomelo } = ENVASADOS
  // The second pack uses the retired tray, so a pack of this client exists whose packaging is out
  // of use.
  datos.confecciones.push(
    confeccion({ ...navelina, Id: 48001 }, ALBUFERA),
    confeccion(
      envasado(48002, PRODUCTOS.pomelo, ARTICULOS.retirado, PALETS.europeo, MARCAS.laVega, 120),
      ALBUFERA,
    ),
  )
  // The first two packs go to the client's first address and the third to its second. For
  // `ALBUFERA` that sends `laneLate` and `limon` to Silla and `clemenvilla` to Gandia; a client
  // with a single address has none on the third.
  for (const { Id: idCliente, Sujeto } of [ALBUFERA, CLIENTES.duart, CLIENTES.llano])
    [laneLate, limon, clemenvilla].forEach((habitual, n) =>
      datos.confeccionesHabituales.push({
        ...confeccion(habitual),
        idCliente,
        Direccion: Sujeto.Direcciones[n < 2 ? 0 : 1],
      }),
    )

  // Goods leave at 18:00 on the day before delivery, so `dias` 3 gives a departure in 2 days.
  // `resto` is spread last and can override any of these values.
  function pedir(de: Cliente, Referencia: string, dias: number, resto?: Partial<Pedido>) {
    const pedido = crearPedido(datos, de, {
      Referencia,
      Fecha: enDias(-2, '00:00'),
      FechaSalida: enDias(dias - 1, '18:00'),
      FechaEntrega: enDias(dias, '00:00'),
      ...resto,
    })
    datos.ventasDePedido.push({ Id: pedido.Id, idSujetoVendedor: ID_SUJETO_DEMO, observaciones: '' })
    return pedido
  }

  // The sales row leaves out the pack, warehouse and remarks, so the answer takes them from the
  // order line.
  function vender(pedido: Pedido, que: typeof limon, pales: number, Precio: number, PaleMixto = 0) {
    const { Id } = anadirLinea(datos, pedido, que, pales, { lote: '' })
    datos.ventasDeLinea.push({ Id, PaleMixto, Precio, PrecioPor: UNIDADES.kilo })
  }

  const firme = pedir(ALBUFERA, 'ALB-310', 3)
  vender(firme, laneLate, 4, 0.92)
  vender(firme, limon, 2, 1.15)
  // This line and the next are flagged as mixed pallets, with 40 and 24 boxes in place of the
  // usual count for their packs.
  vender(firme, { ...clemenvilla, EnvasesPorPale: 40 }, 1, 1.3, 1)
  vender(firme, { ...pomelo, Pale: PALETS.ingles, EnvasesPorPale: 24 }, 1, 1.05, 1)
  datos.textosDePedido.push({
    Id: siguienteId(datos),
    idPedido: firme.Id,
    TextoLinea: 'Descargar <b>antes de las 7</b>.',
  })

  // These last orders are given state 0 or 2, and neither is the served state that blocks editing
  // and deletion.
  vender(pedir(ALBUFERA, 'ALB-311', 3, { EstadoPedido: 0 }), navelina, 3, 0.78)
  // The departure is overridden to yesterday; `pedir` would have set it to today.
  vender(
    pedir(CLIENTES.northgate, 'PO-7720', 1, { EstadoPedido: 0, FechaSalida: enDias(-1, '18:00') }),
    limon,
    6,
    1.02,
  )
  vender(pedir(CLIENTES.zumos, '', 0, { EstadoPedido: 2 }), ENVASADOS.zumo, 12, 0.31)
}
