import type { LineaProduccion, PuntoPaletizado, PuntoVolcado } from '@tillora/common/traceability/linea'
import type { Salida } from '../tipos'
import { ALMACENES, UBICACIONES } from './ubicaciones'

/** A point's id is that of its line followed by its own number: 23 is the third point of line 2. */
export const punto = (Id: number, Nombre: string, resto?: Partial<PuntoPaletizado>): PuntoPaletizado => ({
  Id,
  Codigo: `P${Id % 10}`,
  Nombre,
  DescripcionCorta: `Punto ${Id % 10}`,
  UsoEnIntegracion: false,
  UtilizarUIC: false,
  TipoFinPalet: 3,
  AsignarTagNFC: false,
  AsignacionManualDatosOrigenCajas: false,
  PermiteRegistroProductividadTrabajadores: false,
  UbicacionDefectoPalesProducidos: UBICACIONES.playa,
  UbicacionPalesProducidos: UBICACIONES.playa,
  PermitirModificarUbicacion: true,
  AdmiteMixtos: true,
  ...resto,
})

/**
 * `Codigo` takes the last digit of the id, so 62 gives V2. One text serves as both the long and
 * the short name.
 */
export const volcador = (Id: number, DescripcionCorta: string, AsociarLineaPedido = false): PuntoVolcado => ({
  Id,
  Codigo: `V${Id % 10}`,
  Nombre: DescripcionCorta,
  DescripcionCorta,
  AsociarLineaPedido,
  PermitirAsignarElementoProduccionAPP: false,
})

export const linea = (
  Id: number,
  Nombre: string,
  DescripcionCorta: string,
  resto: Partial<LineaProduccion>,
): LineaProduccion => ({
  Id,
  Codigo: `L${Id}`,
  Nombre,
  DescripcionCorta,
  Almacen: { Id: ALMACENES.central.Id },
  PuntosDeVolcado: [volcador(Id * 10 + 1, 'Volcador 1')],
  PuntosDePaletizado: [],
  DispositivoBaseDatos: null,
  GenerarLotesEnVolcado: false,
  AsignarDatosOrigenPorPedido: false,
  Id_FincaRelacionada: 0,
  UsoNumTrabajadoresManual: false,
  ZonasAutorizadasAseos: [],
  TrabajadoresFueraLineaAutorizados: 0,
  ...resto,
})

/**
 * `as const` keeps the literal types `true` and `0` when these settings are passed to `punto`,
 * instead of widening them to boolean and number.
 */
const cajaACaja = { UtilizarUIC: true, TipoFinPalet: 0 } as const
/**
 * Built on `cajaACaja`, so a change there also reaches points 25 and 26.
 */
const origenManual = { ...cajaACaja, AsignacionManualDatosOrigenCajas: true }

const lineas = [
  linea(1, 'Calibrador cítricos grande', 'Calibrador', {
    GenerarLotesEnVolcado: true,
    PuntosDeVolcado: [volcador(11, 'Volcador 1'), volcador(12, 'Volcador 2')],
    PuntosDePaletizado: [
      punto(11, 'Salida de cartón'),
      punto(12, 'Salida de mandarina'),
      punto(13, 'Salida de granel'),
      punto(14, 'Salida de exportación', { PermitirModificarUbicacion: false }),
      punto(15, 'Salida de reserva', {
        UbicacionDefectoPalesProducidos: null,
        UbicacionPalesProducidos: null,
      }),
      punto(16, 'Salida de zumo'),
    ],
  }),
  linea(2, 'Encajado manual', 'Encajado', {
    PuntosDePaletizado: [
      punto(21, 'Mesa caja a caja', cajaACaja),
      punto(22, 'Mesa a destajo', { ...cajaACaja, PermiteRegistroProductividadTrabajadores: true }),
      punto(23, 'Mesa de última caja', { UtilizarUIC: true, TipoFinPalet: 1 }),
      punto(24, 'Mesa con etiqueta NFC', { AsignarTagNFC: true }),
      punto(25, 'Mesa con origen manual', { ...origenManual, AsignarTagNFC: true }),
      punto(26, 'Mesa de importación', origenManual),
    ],
  }),
  linea(3, 'Enmalladora automática', 'Mallas', {
    DispositivoBaseDatos: { Id: 1 },
    PuntosDePaletizado: [
      punto(31, 'Robot paletizador', { UsoEnIntegracion: true }),
      punto(32, 'Salida manual'),
    ],
  }),
  linea(4, 'Recolección finca El Realengo', 'El Realengo', {
    Id_FincaRelacionada: 7,
    PuntosDeVolcado: [],
    PuntosDePaletizado: [punto(41, 'Cargadero de la finca')],
  }),
  linea(5, 'Confección bajo pedido', 'Bajo pedido', {
    AsignarDatosOrigenPorPedido: true,
    PuntosDeVolcado: [volcador(51, 'Volcador 1', true)],
    PuntosDePaletizado: [punto(51, 'Salida de naranja'), punto(52, 'Salida de limón')],
  }),
  linea(6, 'Precalibrado multipunto', 'Precalibrado', {
    PuntosDeVolcado: [volcador(61, 'Volcador 1'), volcador(62, 'Volcador 2')],
    PuntosDePaletizado: [
      punto(61, 'Calibres grandes', { Codigo: 'P10', DescripcionCorta: 'Punto 10' }),
      punto(62, 'Calibres medianos', { Codigo: 'P9', DescripcionCorta: 'Punto 9' }),
      punto(63, 'Sin mezclas', { Codigo: 'P11', DescripcionCorta: 'Punto 11', AdmiteMixtos: false }),
    ],
  }),
  linea(7, 'Drencher y desverdizado', 'Drencher', {}),
]

export const crearLineas = () => ({
  lineas,
  /** Every user may work on every line, and starts on the first unless listed here. */
  lineasPorDefecto: [] as {
    usuario: string
    idLinea: number
    idPuntoVolcado?: number
    confirmacion?: boolean
  }[],
  salidas: [] as Salida[],
  /** A palletizing point that is not listed here is fed by all the dump points of its line. */
  alimentaciones: [
    { idPunto: 61, idPuntoVolcado: 61 },
    { idPunto: 62, idPuntoVolcado: 62 },
  ],
})
