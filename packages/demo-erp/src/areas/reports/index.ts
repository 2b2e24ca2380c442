/*
 * Offers a catalogue of printable reports and turns a chosen one into a PDF sent as base64.
 * `records` builds the groups, each report with its parameters. To run one, the client posts the
 * report itself, and lineasDe makes text lines from the values in that body, not from those in the
 * stored catalogue. pdf then receives the lines with the report's name as title.
 */
import type { GrupoImpresos, ImpresoAplicacion, ParametroImpreso } from '@tillora/common/informes'
import type { Area } from '../../area'
import type { Datos } from '../../data'
import { pdf } from '../../files/pdf'
import { below, get, lowerCase, post, rechazar, valida } from '../../route'

/**
 * The added code is what lineasDe uses to tell the reports apart.
 */
type Impreso = ImpresoAplicacion & { Codigo: string }

/**
 * Ids follow the position within one report, starting at 1, so they repeat between reports.
 * `resto` comes last and can override Visible, SolicitarSiempre or Valor.
 */
const parametros = (
  ...filas: [nombre: string, descripcion: string, tipo: string, resto?: Partial<ParametroImpreso>][]
) =>
  filas.map(([Nombre, Descripcion, TipoParametro, resto], i): ParametroImpreso => ({
    Id: i + 1,
    Nombre,
    Descripcion,
    TipoParametro,
    Visible: true,
    SolicitarSiempre: false,
    Valor: null,
    ...resto,
  }))

/**
 * The reports are a rest parameter, so a group may have none, as 'LIQ' does.
 */
const grupo = (Codigo: string, Nombre: string, ...ImpresosAplicacion: Impreso[]): GrupoImpresos => ({
  Codigo,
  Nombre,
  ImpresosAplicacion,
})

/**
 * Two groups share the name 'Contratos' and differ only by code, so the name cannot serve as a
 * key. CodigoPais also changes type, String in one report and Int32 in another.
 */
export const records = () => ({
  gruposImpresos: [
    grupo('CON', 'Contratos', {
      Codigo: 'COMPRAS',
      Nombre: 'Solicitud de compras de campaña',
      Parametros: parametros(
        ['CodigoProveedor', 'Agricultor', 'String', { SolicitarSiempre: true }],
        ['CodigoFamilia', 'Familia', 'String'],
        ['CodigoArticulo', 'Variedad', 'String'],
        ['CodigoPais', 'País', 'String'],
        ['Desde', 'Desde', 'DateTime', { SolicitarSiempre: true, Valor: '2024-03-05T00:00:00' }],
        ['Precio', 'Precio mínimo', 'Decimal', { Comentarios: 'En euros por kilo' }],
        ['Copias', 'Copias', 'Int32', { Valor: 1 }],
        ['Firmados', 'Solo contratos firmados', 'Boolean', { Valor: 'True' }],
        ['Nota', 'Nota al pie', 'String'],
        ['Empresa', 'Empresa', 'Int64', { Visible: false, Valor: 1 }],
        ['Plantilla', 'Plantilla', 'Guid', { Valor: 'b7e1' }],
      ),
    }),
    grupo('LIQ', 'Liquidaciones'),
    grupo('AGR', 'Agricultores', {
      Codigo: 'AGRICULTORES',
      Nombre: 'Listado de agricultores',
      Parametros: parametros(
        ['Texto', 'El nombre contiene', 'String'],
        ['CodigoPais', 'País', 'Int32', { Valor: 1 }],
      ),
    }),
    grupo('CO2', 'Contratos', { Codigo: 'CLIENTES', Nombre: 'Clientes de la campaña', Parametros: [] }),
  ],
})

function lineasDe(datos: Datos, { Codigo, Parametros }: Impreso) {
  if (Codigo === 'CLIENTES') return datos.clientes.map(({ Codigo, Nombre }) => `${Codigo}  ${Nombre}`)
  if (Codigo === 'COMPRAS') {
    // Number() accepts both 9 and '9', which pass, while 10 is rejected. A missing parameter gives
    // NaN, which is not greater than 9, so it passes as well.
    if (Number(Parametros?.find(({ Nombre }) => Nombre === 'Copias')?.Valor) > 9)
      rechazar('No se pueden pedir más de 9 copias.')
    // Prints each parameter in the order received, including those with Visible false.
    return (Parametros ?? []).map(({ Descripcion, Valor }) => `${Descripcion}: ${Valor ?? ''}`)
  }
  // Reached by any other code. The search text is taken by position, so 'Texto' must stay the
  // first parameter of the growers' report. Lines are built before filtering, so the text may
  // match the code as well as the name, in either case.
  const texto = String(Parametros?.[0]?.Valor ?? '').toLowerCase()
  return datos.proveedores
    .map(({ Codigo, Nombre }) => `${Codigo}  ${Nombre}`)
    .filter(linea => linea.toLowerCase().includes(texto))
}

export const area: Area = {
  block: 58,
  routes: below('/api/Informes', [
    get('/ObtenerImpresosNegocioDisponibles/', ({ datos, query }) =>
      query.nombreAPP === 'Contratos' ? datos.gruposImpresos : [],
    ),
    lowerCase(
      post<Impreso>('/EjecutarImpresoAplicacion/', ({ datos, body }) => {
        const lineas = lineasDe(datos, body)
        // A report without lines is rejected instead of giving a blank PDF, for example when no
        // grower matches the text.
        if (!lineas.length) rechazar('')
        return valida({ FDFDataBase64: pdf(body.Nombre, lineas).toString('base64') })
      }),
    ),
  ]),
  menu: [
    {
      lugar: 700,
      Id: 58001,
      modulo: 9570,
      Formulario: '/common/reports/frmReports',
      nombres: ['Informes de contratos', 'Contract reports', 'Rapports de contrats'],
    },
  ],
}
