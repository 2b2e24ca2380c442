/*
 * Fills the demo with returnable accounts, opening balances, two orders, a signed movement and an
 * unsigned one. Orders are pushed straight into `datos`, but movements go through
 * `guardarMovimiento` and `servirPedido`, the same functions the routes call. The steps in
 * `sembrar` depend on their order: accounts and balances come first, then the orders, and the
 * signature needs the id that serving returns.
 */
import type { Entidad } from '@tillora/common/entidad'
import {
  TipoCuenta,
  TipoEstadoPedidoArticuloRetornableLinea as Estado,
  TipoMovimientoArticRetornables as Tipo,
} from '@tillora/common/enumsRetornables'
import type { CuentaInventarioRetornable, TitularCuenta } from '@tillora/common/sales/retornables'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Datos } from '../../data'
import { png } from '../../files/png'
import { porId, siguienteId } from '../../packing/buscar'
import { enDias } from '../../packing/fechas'
import { ENVASES, PALETS } from '../../packing/seeds/articulos'
import { CLIENTES } from '../../packing/seeds/clientes'
import { guardarMovimiento, servirPedido } from './movimientos'

const { Proveedor, Cliente, Acreedor } = TipoCuenta
const { cajon, palot, plegable } = ENVASES

export const RETORNABLES = [cajon, palot, plegable, PALETS.europeo, PALETS.campo]

const titular = ({ Id, Codigo, Nombre }: Entidad): TitularCuenta => ({
  Id,
  Codigo,
  Sujeto: { NombreCompleto: Nombre },
})

/**
 * Without a `familiar` the family account is null, which is how an account outside a family is
 * told apart.
 */
const cuenta = (Id: number, tipo: number, de: Entidad, familiar?: Entidad): CuentaInventarioRetornable => ({
  Id,
  TipoCuenta: tipo,
  CodigoCuenta: de.Codigo,
  NombreCuenta: de.Nombre,
  Cuenta: titular(de),
  CuentaFamiliar: familiar ? titular(familiar) : null,
})

/**
 * Shared by two accounts: `andres` has it as his family, and `gil` has it both as holder and as
 * its own family.
 */
const familiaGil = { Id: 51002, Codigo: 'R20', Nombre: 'Hermanos Gil, C.B.' }

export const CUENTAS = {
  ferrer: cuenta(51001, Proveedor, { Id: 51001, Codigo: 'R10', Nombre: 'Amparo Ferrer Sanchis' }),
  andres: cuenta(51003, Proveedor, { Id: 51003, Codigo: 'R201', Nombre: 'Andrés Gil Marco' }, familiaGil),
  gil: cuenta(51002, Proveedor, familiaGil, familiaGil),
  duart: cuenta(51004, Cliente, CLIENTES.duart),
  pool: cuenta(51005, Acreedor, { Id: 51005, Codigo: 'R90', Nombre: 'Alquiler de Envases Ribera, S.A.' }),
}

/** Drawn once, for all stand-ins. */
const RUBRICA = Buffer.from(
  png(120, 60, (x, y) =>
    Math.abs(y - 30 - (18 - x / 8) * Math.sin(x / 5)) < 2.5 ? [20, 30, 90] : [255, 255, 255],
  ),
).toString('base64')

/**
 * Each call draws a fresh id. Warehouse 1 is looked up at that moment, so it has to be in `datos`
 * already or the line gets null.
 */
const linea = (
  datos: Datos,
  Articulo: Articulo,
  Cantidad: number,
  TipoMovimientoArticRetornable: number = Tipo.Entrega,
) => ({
  Id: siguienteId(datos),
  Articulo,
  Cantidad,
  TipoMovimientoArticRetornable,
  EstadoLinea: Estado.Pendiente,
  Almacen: porId(datos.almacenes, 1) ?? null,
})

/**
 * The movement goes in with id 0, and its lines are of type `Retira` instead of the default
 * `Entrega`. It takes any account, so a caller can add the same movement for another holder.
 */
export function sembrarMovimiento(datos: Datos, de: CuentaInventarioRetornable) {
  guardarMovimiento(datos, {
    Id: 0,
    CuentaInvenRetornable: de,
    Fecha: enDias(-1, '00:00'),
    FechaSalida: enDias(0, '07:35'),
    FechaLlegada: enDias(0, '08:10'),
    Matricula: '9157JTR',
    NombreConductor: 'Vicent Mas',
    Observaciones: '',
    Acreedor: porId(datos.transportistas, 12),
    Lineas: [linea(datos, plegable, 240, Tipo.Retira), linea(datos, PALETS.europeo, 4, Tipo.Retira)],
  })
}

export function sembrar(datos: Datos) {
  const { ferrer, andres, duart } = CUENTAS
  datos.cuentasRetornables.push(...Object.values(CUENTAS))
  // `andres` and `pool` get no row here. The palot of `ferrer` opens at -2, so the data also has a
  // negative balance.
  datos.saldosRetornables.push(
    { idCuenta: ferrer.Id, idArticulo: cajon.Id, inicial: 120, limite: 800 },
    { idCuenta: ferrer.Id, idArticulo: palot.Id, inicial: -2, limite: 20 },
    { idCuenta: duart.Id, idArticulo: plegable.Id, inicial: 960, limite: 2000 },
  )

  // Returns the very line objects that were stored in the order, not copies, so that a caller can
  // go on to serve them. Each line refers back to its order by `Id` alone.
  function pedir(Id: number, de: CuentaInventarioRetornable, ...lineas: ReturnType<typeof linea>[]) {
    const Lineas = lineas.map(pedida => ({
      ...pedida,
      PedidoArticuloRetornable: { Id },
      CantidadServida: 0,
      Servido: [],
    }))
    datos.pedidosRetornables.push({
      Id,
      CuentaInventarioRetornable: de,
      Fecha: enDias(-1, '00:00'),
      Lineas,
      Imagenes: [],
    })
    return Lineas
  }
  const [cajones] = pedir(15, ferrer, linea(datos, cajon, 300), linea(datos, palot, 6))
  pedir(16, andres, linea(datos, cajon, 144))

  // Serves 100 of the 300 crates ordered. The spread makes a new object, so the quantity and the
  // note, which holds markup, are not written onto the stored line by this argument.
  const idMovimiento = servirPedido(
    datos,
    [{ ...cajones!, CantidadServida: 100, Concepto: 'Para la <b>Navelina</b>' }],
    enDias(0, '06:15'),
    enDias(0, '06:50'),
  )
  datos.firmasRetornables.push({
    idMovimiento,
    imagenes: [{ Id: 51001, Nombre: '#ReceptorMercancia', Archivo: RUBRICA }],
  })
  sembrarMovimiento(datos, duart)
}
