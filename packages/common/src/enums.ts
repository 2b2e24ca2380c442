// The numbers are the ERP's own: they travel in requests and replies.

export type ValueOf<Enum> = Enum[keyof Enum]

/**
 * `Object.freeze` keeps the literal types of a flat table of numbers, so the union below needs no
 * `as const`.
 */
export const TipoDocumento = Object.freeze({
  ND: 0,
  ALBARAN_COMPRA: 1,
  PEDIDO_VENTA: 2,
  LISTA_UBICACION: 3,
  LISTA_UBICACION_PREPARACION: 4,
  PARTE_PRODUCCION: 5,
})
/**
 * Shares its name with the constant, so one import gives both the table and the type 0 | 1 | 2 | 3
 * | 4 | 5.
 */
export type TipoDocumento = ValueOf<typeof TipoDocumento>

/**
 * `Compras` is 0 and `Indefinido` is -1, so truthiness tells neither of them correctly: compare
 * with the member.
 */
export const Componente = Object.freeze({
  Indefinido: -1,
  Compras: 0,
  Ventas: 1,
  Almacen: 2,
  Contabilidad: 3,
  Cobros: 4,
  Pagos: 5,
  Caja: 6,
  Modelosoficiales: 7,
  Comun: 8,
  Suministros: 9,
  Semilleros: 10,
  SectorAgricola: 11,
  Comercializacion: 12,
  Nomina: 13,
  Produccion: 14,
  ControlPresencia: 15,
  GestionNegocioComun: 16,
  Alhondigas: 17,
  ControlCalidad: 18,
  TrazabilidadAutomatizada: 19,
  OPFH: 20,
  Vitivinicola: 21,
  DocumentosAduaneros: 22,
  SectorOleico: 23,
  GestionPlantas: 24,
  Vivero: 25,
  Incidencias: 26,
  Mercado: 27,
})
export type Componente = ValueOf<typeof Componente>

export const TipoAplicacionCliente = Object.freeze({ TilloraApp: 5 })

export const TipoArticulo = Object.freeze({ Palet: 0, Envase: 1, Producto: 2 })
export type TipoArticulo = ValueOf<typeof TipoArticulo>

/**
 * Not interchangeable with `TipoBloqueoEntidad`: a warning is 15 here and 1 there.
 */
export const TipoBloqueo = Object.freeze({ FueraDeUso: 5, Bloqueo: 10, Aviso: 15 })
export type TipoBloqueo = ValueOf<typeof TipoBloqueo>

export const TipoBloqueoEntidad = Object.freeze({ Bloqueo: 0, Aviso: 1 })
export type TipoBloqueoEntidad = ValueOf<typeof TipoBloqueoEntidad>

/**
 * These are not bit flags, although 3 covers 1 and 2: `4 & 1` is 0, so a bit test for entries
 * would miss `BloqueoGeneral`.
 */
export const TipoVentaBloqueo = Object.freeze({
  SinBloquear: 0,
  BloqueoEntradas: 1,
  BloqueoListines: 2,
  BloqueoEntradasListines: 3,
  BloqueoGeneral: 4,
})
export type TipoVentaBloqueo = ValueOf<typeof TipoVentaBloqueo>

export const FormaRecuento = Object.freeze({ Recuento: 0, RecuentoYRegularizacion: 1 })
export type FormaRecuento = ValueOf<typeof FormaRecuento>

/**
 * Derives the code from the id, so 6181 gives `Codigo` '6181'. It freezes each record itself
 * because the outer `Object.freeze` is shallow.
 */
const operacion = (Id: number, Nombre: string) => Object.freeze({ Id, Codigo: String(Id), Nombre })

export const WorkEnvironmentOperations = Object.freeze({
  WORK_ENVIRONMENT: operacion(6284, 'Permitir cambio de Entorno de Trabajo'),
  ENTERPRISE_GROUP: operacion(6183, 'Permitir cambio de Grupo Empresarial'),
  COMPANY: operacion(6182, 'Permitir cambio de Empresa'),
  CENTER: operacion(6181, 'Permitir cambio de Centro'),
  WAREHOUSE: operacion(6179, 'Permitir cambio de Almacén'),
})
