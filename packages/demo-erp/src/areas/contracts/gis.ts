/*
 * Imitates a map server without storing any map: every answer is computed from the parcel grid.
 * Tiles and the boundary overlay are drawn pixel by pixel by asking which parcel lies under each
 * point, and the two lookups return a parcel's outline by position or by reference.
 */
import { png, type Color } from '../../files/png'
import { below, get, open, type Peticion } from '../../route'
import { anilloDe, coleccionDe, parcelaDe, parcelaEn } from './parcelas'

const RAIZ = '/files/gis'
const SIN_PARCELAS = { type: 'FeatureCollection', features: [] }
const LADO_MAXIMO = 4096

/** What an installation would put in `deployment.json`. */
export const DESPLIEGUE = { gis: { url: RAIZ, tileUrl: RAIZ, tileKey: 'demo' } }

const imagen = (bytes: Buffer) =>
  new Response(new Uint8Array(bytes), { headers: { 'Content-Type': 'image/png' } })
/**
 * Expects a single space or comma between numbers: '-0.44,39.14' gives [-0.44, 39.14]. Missing
 * text gives [0].
 */
const numerosEn = (texto = '') => texto.trim().split(/[ ,]/).map(Number)

/** Groves seen from above: rows of trees on soil, and tracks between them. */
function suelo(lng: number, lat: number): Color {
  const { columna, fila, dx, dy, borde } = parcelaEn(lng, lat)
  if (borde < 0) return [196, 182, 150]
  // A shade from 0 to 39 fixed by the parcel's position, so neighbouring tiles agree: column 2,
  // row 1 gives 135 % 40 = 15.
  const tono = Math.abs(columna * 37 + fila * 61) % 40
  const alArbol = Math.hypot(((dx * 10) % 1) - 0.5, ((dy * 10) % 1) - 0.5)
  // The crown radius runs from 0.25 to 0.445 of a cell. Staying under 0.5 keeps neighbouring trees
  // apart.
  return alArbol < 0.25 + tono / 200 ? [38 + tono / 2, 84 + tono, 44] : [132 + tono, 108 + tono, 76]
}

function tesela({ url }: Peticion) {
  // The tile's coordinates are in the last path segment, written like a query string.
  const consulta = new URLSearchParams(url.pathname.split('/').at(-1))
  const [x = 0, y = 0, z = 0] = ['x', 'y', 'z'].map(nombre => Number(consulta.get(nombre)))
  const parte = (indice: number, pixel: number) => (indice + pixel / 256) / 2 ** z
  // Inverse Web Mercator. Latitude depends only on the row, so 256 values serve all 65,536 pixels.
  const latitudes = Array.from(
    { length: 256 },
    (_, fila) => (Math.atan(Math.sinh(Math.PI * (1 - 2 * parte(y, fila)))) * 180) / Math.PI,
  )
  return imagen(png(256, 256, (columna, fila) => suelo(parte(x, columna) * 360 - 180, latitudes[fila]!)))
}

function lindes({ query, numero }: Peticion) {
  const [oeste = 0, sur = 0] = numerosEn(query.LowerCorner)
  const [este = 0, norte = 0] = numerosEn(query.UpperCorner)
  const [ancho = 1, alto = 1] = ['width', 'height'].map(lado => Math.min(numero(lado) || 1, LADO_MAXIMO))
  return imagen(
    png(ancho, alto, (x, y) => {
      // Pixel rows grow downwards, so they are subtracted from the north edge.
      const { borde } = parcelaEn(oeste + ((este - oeste) * x) / ancho, norte - ((norte - sur) * y) / alto)
      return [255, 0, 255, Math.abs(borde) < 0.008 ? 255 : 0]
    }),
  )
}

export const rutasGis = below(RAIZ, [
  get('/vt/*', tesela),
  get('/imagen', lindes),
  get(
    '/gisw/ws/getmap/',
    ({ url }) => new Response(null, { status: 302, headers: { Location: `../../../imagen${url.search}` } }),
  ),
  get('/gisw/ws/getfeatureinfo/', ({ query }) => {
    const [lng = 0, lat = 0] = numerosEn(query.bboxgetfeatureinfo)
    const parcela = parcelaEn(lng, lat)
    return parcela.borde < 0 ? SIN_PARCELAS : coleccionDe(parcela, 'MultiPolygon', [[anilloDe(parcela)]])
  }),
  get('/gisw/ws/sigpac_ref/', ({ query }) => {
    // A condition with no digits parses to NaN, which equals nothing, so no parcel is found.
    const condiciones = [...(query.cql_filter ?? '').matchAll(/(\w+)=(\d*)/g)]
    const parcela = parcelaDe(
      Object.fromEntries(condiciones.map(([, parte, valor]) => [parte, parseInt(valor!)])),
    )
    return parcela ? coleccionDe(parcela, 'Polygon', [anilloDe(parcela)]) : SIN_PARCELAS
  }),
]).map(open)
