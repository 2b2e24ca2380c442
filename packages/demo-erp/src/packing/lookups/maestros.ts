/*
 * Serves the master data for packing and dumping: articles, families, brands, container
 * capacities, packing templates, production lines and locations. Two helpers do most of the
 * searching: `buscar` returns a list that may be empty, `porCodigo` a single record or a refusal.
 * The routes are grouped in three arrays, which get their common path prefix at the end.
 */
import type { CantidadPorEnvase } from '@tillora/common/traceability/articulo'
import type { PlantillaTipoEnvasado } from '@tillora/common/traceability/envasado'
import {
  articulosDeTipo,
  familiasDeFinca,
  fichaDe,
  idsDe,
  kilosPorEnvase,
  lineaDe,
  lineaPorDefecto,
  puntoDe,
} from '../buscar'
import { filtrar } from '../../procedure'
import { aceptada, below, get, rechazada, rechazar, type Peticion } from '../../route'

/**
 * The fields that the shared searches need; any record that has them can be passed.
 */
interface Codificado {
  Id: number
  Codigo: string
  Nombre: string
}

/** A whole code finds its record alone; any other text, all that contain it. */
function buscar<Row extends Codificado>(rows: Row[], texto = '', id = 0) {
  // An id other than 0 overrides the text, and an unknown id gives an empty list without falling
  // back to the text.
  if (id) return rows.filter(({ Id }) => Id === id)
  // With codes 12 and 120, the text 12 gives only the first record, while the text 2 is no whole
  // code and gives both.
  const exactos = filtrar(rows, `code:${texto}`)
  return exactos.length ? exactos : filtrar(rows, `q:${texto}`)
}

function porCodigo<Row extends Codificado>(rows: Row[], codigo?: string) {
  // Without a code nothing is searched, so `row` stays undefined and the refusal is returned. If
  // several records match, the first is taken.
  const [row] = codigo ? filtrar(rows, `code:${codigo}`) : []
  return row ? aceptada(row) : rechazada(`No se ha encontrado el código ${codigo ?? ''}.`)
}

/**
 * `tipo` is fixed while the route table is built; the inner function runs for each request. In the
 * calls below, 0 selects pallets, 1 containers and 2 products.
 */
const deRecoleccion =
  (tipo: string) =>
  ({ datos, query, numero }: Peticion) => {
    // An article without a `fichaDe` record is left out, just like one not marked for
    // `recoleccion`.
    const articulos = articulosDeTipo(datos, tipo).filter(({ Id }) => fichaDe(datos, Id)?.recoleccion)
    return aceptada(buscar(articulos, query.CodigoArticulo, numero('Id')))
  }

const articulos = [
  get('/Paletizado/Articulos', ({ datos, query, numero }) =>
    aceptada(buscar(articulosDeTipo(datos, query.TipoArticulo), query.CodigoArticulo, numero('Id'))),
  ),
  get('/Paletizado/ArticulosMateriaPrimaDeUnaFamilia', ({ datos, query, numero }) =>
    aceptada(
      articulosDeTipo(datos, '2').filter(
        ({ Familia }) => !query.idFamiliaArticulo || Familia?.Id === numero('idFamiliaArticulo'),
      ),
    ),
  ),
  get('/Paletizado/FamiliaDeArticulo', ({ datos, query, numero }) =>
    aceptada(buscar(datos.familias, query.CodigoFamilia, numero('Id'))),
  ),
  get('/Paletizado/Marcas', ({ datos, query, numero }) =>
    aceptada(buscar(datos.marcas, query.CodigoMarca, numero('Id'))),
  ),
  get('/Paletizado/FamiliaDeArticuloRecoleccionXLineaProduccion', ({ datos, query, numero }) =>
    aceptada(buscar(familiasDeFinca(datos, numero('IdFinca')), query.CodigoFamilia, numero('Id'))),
  ),
  get('/Paletizado/EnvasesParaRecoleccion', deRecoleccion('1')),
  get('/Paletizado/PaletsParaRecoleccion', deRecoleccion('0')),
  get('/ArticulosTipoProductoPorCodigo', ({ datos, query }) =>
    porCodigo(articulosDeTipo(datos, '2'), query.codigoArticuloProducto),
  ),
  get('/ArticuloDeTipoEnvasePorCodigo', ({ datos, query }) =>
    porCodigo(articulosDeTipo(datos, '1'), query.codigoArticuloEnvase),
  ),
  get('/FamiliaDeArticulosPorCodigo', ({ datos, query }) => porCodigo(datos.familias, query.codigoFamilia)),
  get('/MarcaPorCodigo', ({ datos, query }) => porCodigo(datos.marcas, query.codigoMarca)),
]

const envasados = [
  get('/Paletizado/TodasLasCantidadesNormalizadasPorEnvaseYProducto', ({ datos }) => {
    // Indexed by id once, so that the articles are not searched again for each capacity row. Rows
    // tied to an order line are left out of the answer, which holds only the general capacities.
    const resumenes = new Map(datos.articulos.map(({ Id, Codigo, Nombre }) => [Id, { Id, Codigo, Nombre }]))
    // The `!` rests on a rule of the data: each product and container named in a capacity row must
    // be among the articles.
    const resumen = (id: number) => resumenes.get(id)!
    return aceptada<CantidadPorEnvase[]>(
      datos.capacidades
        .filter(({ idLineaPedido }) => !idLineaPedido)
        .map(fila => ({
          Articulo: resumen(fila.idProducto),
          Envase: resumen(fila.idEnvase),
          Cantidad: fila.kilos,
        })),
    )
  }),
  get('/Paletizado/ObtenerCapacidadEnvaseYProducto', ({ datos, numero }) => {
    // The order line is passed along because capacities can also be recorded for a single line.
    const kilos = kilosPorEnvase(
      datos,
      numero('idProducto'),
      numero('idEnvase'),
      numero('idLineaPedidoVenta'),
    )
    // A capacity of 0 counts as not defined.
    if (!kilos) return rechazada('El envase no tiene capacidad definida.')
    // The number travels as text with a decimal comma: 12.5 becomes `12,5`. One replacement is
    // enough, as a number has at most one decimal point.
    return { Valor: true, Mensaje: `${kilos}`.replace('.', ',') }
  }),
  get('/Paletizado/PlantillasDeTipoEnvasadoParaPuntosDePaletizado', ({ datos, query, numero }) =>
    aceptada<PlantillaTipoEnvasado[]>(
      datos.plantillas
        .filter(({ idPunto }) => idsDe(query.idsPuntosPaletizado).includes(idPunto))
        .filter(({ TipoEnvasado }) => TipoEnvasado.Articulo.Familia?.Id === numero('idFamiliaArticulo'))
        .map(({ idPunto, ...plantilla }) => ({ ...plantilla, PuntoPaletizado: puntoDe(datos, idPunto) })),
    ),
  ),
]

/**
 * A missing default line breaks off the request through `rechazar`, whereas an unknown line code
 * comes back as a refused answer from `porCodigo`.
 */
const lineas = [
  get('/Volcado/LineasDeProduccionAutorizadas', ({ datos }) => aceptada(datos.lineas)),
  get('/Volcado/LineaDeProduccionAutorizadaPorCodigo', ({ datos, query }) =>
    porCodigo(datos.lineas, query.codigoLinea),
  ),
  get('/Volcado/PuntosDeVolcado', ({ datos, numero }) =>
    aceptada(lineaDe(datos, numero('idLineaProduccion')).PuntosDeVolcado),
  ),
  get('/Paletizado/LineaPorDefectoDefinidaDelUsuario', ({ datos, usuario }) =>
    aceptada(lineaPorDefecto(datos, usuario) ?? rechazar('El usuario no tiene línea por defecto.')),
  ),
]

/**
 * `below` is applied twice because locations live under another path than the rest.
 */
export const rutasMaestros = [
  ...below('/api/Trazabilidad', [...articulos, ...envasados, ...lineas]),
  ...below('/api/Almacen/Ubicaciones', [
    get('/Ubicaciones', ({ datos }) => aceptada(datos.ubicaciones)),
    // What is scanned comes as it is, so here a label counts as a code.
    get('/UbicacionPorCodigo', ({ datos, query: { codigo } }) => {
      // Labels go first: if a text is one location's label and another's code, the labelled
      // location is returned. The code is tried only when no label matches.
      const [leida] = codigo ? filtrar(datos.ubicaciones, `barcode:${codigo}`) : []
      return leida ? aceptada(leida) : porCodigo(datos.ubicaciones, codigo)
    }),
  ]),
]
