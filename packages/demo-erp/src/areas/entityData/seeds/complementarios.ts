/*
 * Seeds the extra data that entities can carry, split into definitions and values. A definition
 * belongs to an entity type, and a value row belongs to one entity and maps codes to values. The
 * two meet when they are queried: the definitions of the type are listed, and the Codigo of each
 * picks its value from the entity's row. A code used in a value row must therefore exist among the
 * definitions of that type, or it is not shown.
 */
import {
  TipoDatoComplementario as Tipo,
  type DatoComplementario,
  type ValorComplementario,
} from '@tillora/common/traceability/datosEntidad'

/**
 * Valor is left out because it differs by entity; the route adds it to its answer.
 */
type Definicion = Omit<DatoComplementario, 'Valor'> & { tipoEntidad: string }

/**
 * resto is spread last so that it can override a default, as CERT does with Requerido.
 */
const de =
  (tipoEntidad: string) =>
  (Id: number, Codigo: string, Nombre: string, tipo: number, resto?: Partial<Definicion>): Definicion => ({
    Id,
    Codigo,
    Nombre,
    TipoDatoComplementario: tipo,
    Requerido: false,
    tipoEntidad,
    ...resto,
  })
const [articulo, pedido, linea, carga] = [
  de('Articulo'),
  de('PedidoVenta'),
  de('LineaPedidoVenta'),
  de('OrdenCarga'),
]

/**
 * Give an entity a single row with all its codes: lookups take the first row they find.
 */
const valores = (tipoEntidad: string, idEntidad: number, porCodigo: Record<string, ValorComplementario>) => ({
  tipoEntidad,
  idEntidad,
  porCodigo,
})

/**
 * Keyed by article Id. Object keys come back as strings, hence the Number below: 201: 56 becomes a
 * row for article 201 with EXP "56".
 */
const ENVASES_POR_PALE = { 201: 56, 202: 80, 203: 60, 204: 64, 205: 36, 206: 2 }

export const createComplementarios = () => ({
  /** Every entity of a type has all its data, filled in or not. */
  definicionesComplementarias: [
    articulo(1, 'EXP', 'Envases por palé', Tipo.Numero),
    articulo(2, 'CONS', 'Conservación', Tipo.Texto),
    pedido(11, 'MUE', 'Muelle de descarga', Tipo.Texto),
    pedido(12, 'CITA', 'Cita en plataforma', Tipo.Fecha),
    linea(21, 'CERT', 'Certificación', Tipo.Lista, {
      Requerido: true,
      ListaValoresParaSeleccion: ['Convencional', 'Ecológica', 'Producción integrada'],
    }),
    linea(22, 'BRIX', 'Grados Brix mínimos', Tipo.Numero),
    linea(23, 'CONSP', 'Consumo preferente', Tipo.Fecha),
    linea(24, 'ETIQ', 'Texto de la etiqueta', Tipo.Texto),
    carga(31, 'PREC', 'Precinto', Tipo.Texto, { Requerido: true }),
    carga(32, 'TEMP', 'Temperatura (°C)', Tipo.Numero),
  ],
  valoresComplementarios: [
    ...Object.entries(ENVASES_POR_PALE).map(([id, n]) => valores('Articulo', Number(id), { EXP: `${n}` })),
    valores('Articulo', 101, { CONS: 'De 4 a 6 °C' }),
    valores('Articulo', 105, { CONS: 'De 10 a 12 °C' }),
    valores('PedidoVenta', 184, { MUE: 'Muelle 7' }),
    valores('PedidoVenta', 190, { MUE: 'Tor 12' }),
    valores('LineaPedidoVenta', 111, { CERT: 'Producción integrada', BRIX: 11, ETIQ: 'Naranja de mesa' }),
    valores('LineaPedidoVenta', 112, { CERT: 'Convencional', ETIQ: "Oranges d'Espagne" }),
    valores('LineaPedidoVenta', 121, { CERT: 'Ecológica', BRIX: 12, ETIQ: 'Bio-Mandarinen' }),
    valores('LineaPedidoVenta', 1007, { CERT: 'Ecológica', BRIX: 10.5, ETIQ: 'Sin tratar tras la cosecha' }),
  ],
})
