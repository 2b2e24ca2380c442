/*
 * Invents a land register by arithmetic: a point gives a grid cell, and a cell gives its outline,
 * its attributes and its reference. A reference can be turned back into a cell, so nothing has to
 * be stored and the same place gives the same parcel each time.
 */
import type { Outline } from '@tillora/common/contracts/entities'

/** The register is a grid over the whole earth, with a track between its parcels. In degrees. */
const ORIGEN = { lng: -0.44, lat: 39.14 }
const ANCHO = 0.0008
const ALTO = 0.0006
/**
 * Share of the cell left free on each side, so a parcel covers 92 % of the cell's width and
 * height.
 */
const CAMINO = 0.04
const METROS_POR_GRADO = 111_319.5

export interface Parcela {
  columna: number
  fila: number
}

/**
 * The `%` operator keeps the sign, and cells west or south of the origin are negative: here -1
 * over 100 gives 99.
 */
const resto = (numero: number, divisor: number) => ((numero % divisor) + divisor) % divisor

/** `borde` is how far inside the point lies, as a share of the parcel: negative on a track. */
export function parcelaEn(lng: number, lat: number) {
  const x = (lng - ORIGEN.lng) / ANCHO
  const y = (lat - ORIGEN.lat) / ALTO
  const [columna, fila] = [Math.floor(x), Math.floor(y)]
  const [dx, dy] = [x - columna, y - fila]
  // Distance to the nearest side: 0.46 at the centre, 0 on the boundary, -0.04 at the cell's edge.
  return { columna, fila, dx, dy, borde: Math.min(dx, 1 - dx, dy, 1 - dy) - CAMINO }
}

export function anilloDe({ columna, fila }: Parcela) {
  const punto = (dx: number, dy: number) =>
    [ORIGEN.lng + (columna + dx) * ANCHO, ORIGEN.lat + (fila + dy) * ALTO].map(grados => +grados.toFixed(7))
  const [a, b] = [CAMINO, 1 - CAMINO]
  // The first corner is repeated, as a GeoJSON ring must be closed.
  return [punto(a, a), punto(b, a), punto(b, b), punto(a, b), punto(a, a)]
}

export function atributosDe({ columna, fila }: Parcela) {
  const coseno = Math.cos(((ORIGEN.lat + fila * ALTO) * Math.PI) / 180)
  // The cosine allows for degrees of longitude shrinking away from the equator. At row 30 the area
  // is about 3,904 square metres.
  const superficie = ANCHO * ALTO * coseno * (METROS_POR_GRADO * (1 - 2 * CAMINO)) ** 2
  // Column 520 becomes aggregate 5, parcel 21. Column -1 wraps round to aggregate 9999, parcel
  // 100.
  return {
    provincia: 46,
    municipio: 17,
    agregado: resto(Math.floor(columna / 100), 10_000),
    zona: resto(Math.floor(fila / 100), 10_000),
    poligono: resto(fila, 100) + 1,
    parcela: resto(columna, 100) + 1,
    recinto: 1,
    dn_surface: +superficie.toFixed(2),
    uso_sigpac: 'CI',
    pend_media: 12,
    coef_rega: 100,
    incidencias: null,
    catastro: { paraje: 'La Barraca' },
  }
}

/** Undefined for a reference that the register lacks. */
export function parcelaDe(referencia: Record<string, number>) {
  const { agregado = NaN, zona = NaN, poligono = NaN, parcela = NaN } = referencia
  // Undoes the wrap: the upper half of the range stands for negative blocks, so 9999 gives -100,
  // and parcel 100 then leads back to column -1.
  const bloque = (numero: number) => (numero < 5000 ? numero : numero - 10_000) * 100
  const hallada = { columna: bloque(agregado) + parcela - 1, fila: bloque(zona) + poligono - 1 }
  const atributos: Record<string, unknown> = atributosDe(hallada)
  // Recomputing the attributes rejects parts out of range, such as parcel 101, and a province
  // other than the fixed one.
  return Object.entries(referencia).every(([parte, valor]) => atributos[parte] === valor)
    ? hallada
    : undefined
}

export const coleccionDe = <Coordenadas>(parcela: Parcela, type: string, coordinates: Coordenadas) => ({
  type: 'FeatureCollection' as const,
  features: [{ type: 'Feature' as const, properties: atributosDe(parcela), geometry: { type, coordinates } }],
})

/** As the ERP holds a field's outline. */
export const contornoDe = (parcela: Parcela): Outline =>
  coleccionDe(parcela, 'MultiPolygon', [anilloDe(parcela)])
