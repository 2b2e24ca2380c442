import type { Existencia } from '@tillora/common/traceability/pale'
import { rechazar } from '../route'
import { porId, quitar, redondear, registroDelPale, siguienteId, TIPOS_ARTICULO } from './buscar'
import { liberar } from './reservas'
import type { Casa } from './seeds'
import type { LineaExistencia, Pale, Ubicacion } from './tipos'

// Stock line by line: on a pallet, or loose in a location.

export interface Existente {
  linea: LineaExistencia
  pale: Pale | null
  Ubicacion: Ubicacion | null
}

const ubicacionCompleta = (casa: Casa, de: Pale | Existencia) =>
  porId(casa.ubicaciones, de.Ubicacion?.Id ?? 0) ?? null

export function todasLasExistencias(casa: Casa): Existente[] {
  const ubicaciones = new Map(casa.ubicaciones.map(fila => [fila.Id, fila]))
  const donde = (de: Pale | Existencia) => ubicaciones.get(de.Ubicacion?.Id ?? 0) ?? null
  return [
    ...casa.pales.flatMap(pale => pale.Existencias.map(linea => ({ linea, pale, Ubicacion: donde(pale) }))),
    ...casa.existenciasSueltas.map(linea => ({ linea, pale: null, Ubicacion: donde(linea) })),
  ]
}

export function existenciaDe(casa: Casa, id: number): Existente {
  const pale = casa.pales.find(({ Existencias }) => porId(Existencias, id)) ?? null
  const linea =
    porId(pale?.Existencias ?? casa.existenciasSueltas, id) ??
    rechazar('La existencia ya no está en el almacén.')
  return { linea, pale, Ubicacion: ubicacionCompleta(casa, pale ?? linea) }
}

export function comprobarSinPunto(casa: Casa, pale: Pale) {
  if (registroDelPale(casa, pale.Id))
    rechazar(`El palé ${pale.NumeroSerie} está en curso en un punto de paletizado.`)
}

/** Refuses as `tomar` would, and changes nothing: for requests that are done whole or not at all. */
export function comprobarToma(casa: Casa, id: number, cantidad: number) {
  const existente = existenciaDe(casa, id)
  const { linea, pale } = existente
  if (pale) comprobarSinPunto(casa, pale)
  if (!(cantidad > 0)) rechazar('La cantidad debe ser mayor que cero.')
  if (redondear(cantidad) > linea.Cantidad)
    rechazar(`Solo quedan ${linea.Cantidad} de ${linea.Articulo.Nombre}.`)
  return existente
}

const PROPORCIONALES = ['Cantidad', 'PesoBruto', 'CantidadEnvases'] as const

/** Takes a quantity out of a stock line, with its share of weight and containers. A line that is used up goes. */
export function tomar(casa: Casa, id: number, cantidad: number) {
  const { linea, pale } = comprobarToma(casa, id, cantidad)
  const { Id, Ubicacion, ...parte } = linea
  const proporcion = cantidad / linea.Cantidad
  for (const campo of PROPORCIONALES) {
    const total = linea[campo]
    if (total === undefined) continue
    const tomado = redondear(total * proporcion)
    parte[campo] = tomado
    linea[campo] = redondear(total - tomado)
  }
  if (!linea.Cantidad) quitar(pale?.Existencias ?? casa.existenciasSueltas, linea)
  if (pale && !pale.Existencias.length) liberar(casa, pale)
  return parte
}

type Parte = Omit<LineaExistencia, 'Id'>

const claveDe = ({ Articulo, Partida, PartidaOrigen, Lote, NumeroSerie, Ubicacion }: Parte) =>
  [Articulo.Id, Partida?.Id, PartidaOrigen?.Id, Lote?.Id, NumeroSerie, Ubicacion?.Id].join()

/** Adds to the line of the same goods on the pallet or in the location, or makes one. */
export function poner(casa: Casa, parte: Parte, destino: Pale | Ubicacion) {
  const enPale = 'Existencias' in destino
  const lineas: LineaExistencia[] = enPale ? destino.Existencias : casa.existenciasSueltas
  const nueva = { ...parte, Id: siguienteId(casa), Ubicacion: enPale ? undefined : destino }
  const igual = lineas.find(linea => claveDe(linea) === claveDe(nueva))
  if (!igual) {
    lineas.push(nueva)
    return nueva
  }
  for (const campo of PROPORCIONALES)
    if (parte[campo] !== undefined) igual[campo] = redondear((igual[campo] ?? 0) + parte[campo])
  return igual
}

export function moverExistencia(casa: Casa, id: number, cantidad: number, destino: Pale | Ubicacion) {
  if ('Existencias' in destino) comprobarSinPunto(casa, destino)
  return poner(casa, tomar(casa, id, cantidad), destino)
}

export function comprobarEnAlmacen(casa: Casa, pale: Pale) {
  comprobarSinPunto(casa, pale)
  if (!pale.Existencias.length) rechazar(`El palé ${pale.NumeroSerie} no está en existencias.`)
}

export function moverPale(casa: Casa, pale: Pale, destino: Ubicacion) {
  comprobarEnAlmacen(casa, pale)
  pale.Ubicacion = destino
}

/** The pallet leaves the stock, and still counts as made for its order and from its batches. */
export function expedirPale(casa: Casa, pale: Pale) {
  comprobarEnAlmacen(casa, pale)
  pale.expedido = pale.Existencias
  pale.Existencias = []
}

export function devolverPale(pale: Pale) {
  pale.Existencias = pale.expedido ?? rechazar(`El palé ${pale.NumeroSerie} no se ha expedido.`)
  delete pale.expedido
}

/** The row of the stock procedures, where an article's type is its number as text. */
export function comoAcumulado({ linea, pale, Ubicacion }: Existente) {
  const { Id, Articulo, Partida, Lote = null, NumeroSerie = '', Cantidad } = linea
  const tipo = TIPOS_ARTICULO.findIndex(nombre => nombre === Articulo.TipoArticulo)
  return {
    Id,
    Articulo: { ...Articulo, TipoArticulo: `${tipo < 0 ? Articulo.TipoArticulo : tipo}` as `${number}` },
    Partida,
    Lote,
    NumeroSerie,
    Cantidad,
    UnidadContenedora: pale && {
      Id: pale.Id,
      NumeroSerie: pale.NumeroSerie,
      CodigoBarrasPale: pale.CodigoBarrasPale,
      Ubicacion,
    },
    Ubicacion,
    Almacen: Ubicacion?.Almacen ?? null,
  }
}
