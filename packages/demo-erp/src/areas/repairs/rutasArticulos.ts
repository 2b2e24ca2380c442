/*
 * Keeps the articles used on a repair job in step with the warehouse stock. Saving, changing and
 * deleting all go through consumir, which takes stock out for a positive quantity and puts it back
 * for a negative one. Stock is counted per article and warehouse, whatever the location inside it.
 * Checks come before changes, so a refusal leaves both stock and job untouched.
 */
import type { DatosParteReparacion, ExistenciaReparacion } from '@tillora/common/reparaciones'
import type { Datos } from '../../data'
import { poner, tomar } from '../../packing/almacen'
import { porId, quitar, redondear, siguienteId, sumar } from '../../packing/buscar'
import { aceptada, get, post, rechazar } from '../../route'
import { parteAbierto, parteDe } from './partes'
import type { Consumo } from './tipos'

/** Spare parts lie loose, never on a pallet. */
const sueltas = (datos: Datos) =>
  datos.existenciasSueltas.flatMap(linea => {
    // Lines whose location is missing or unknown have no warehouse and drop out.
    const Almacen = porId(datos.ubicaciones, linea.Ubicacion?.Id ?? 0)?.Almacen
    return Almacen ? { ...linea, Almacen } : []
  })

type Lugar = { Articulo: { Id: number }; Almacen: { Id: number } | null }
/**
 * Article 71 in warehouse 3 gives 3/71. Without a warehouse the key starts with undefined, which
 * matches no loose stock.
 */
const claveDe = ({ Articulo, Almacen }: Lugar) => `${Almacen?.Id}/${Articulo.Id}`
const deLoMismo = <Fila extends Lugar>(filas: Fila[], lugar: Lugar) =>
  filas.filter(fila => claveDe(fila) === claveDe(lugar))

export function existenciasAcumuladas(datos: Datos) {
  const acumuladas = new Map<string, ExistenciaReparacion>()
  for (const linea of sueltas(datos)) {
    const { Id, Articulo, Almacen } = linea
    // The first line of a group lends its Id to the accumulated row.
    const fila = acumuladas.get(claveDe(linea)) ?? { Id, Articulo, Almacen, Cantidad: 0 }
    // Rounding at each step keeps fractions such as 0.1 + 0.2 from piling up errors.
    acumuladas.set(claveDe(linea), { ...fila, Cantidad: redondear(fila.Cantidad + linea.Cantidad) })
  }
  return [...acumuladas.values()]
}

function comprobarExistencias(datos: Datos, consumo: Pick<Consumo, 'Articulo'> & Lugar, cantidad: number) {
  // Adds up all the lines of that article in that warehouse. Asking for exactly what is left is
  // allowed.
  const quedan = sumar(deLoMismo(sueltas(datos), consumo), linea => linea.Cantidad)
  if (cantidad > quedan) rechazar(`Solo quedan ${quedan} de ${consumo.Articulo.Nombre} en ese almacén.`)
}

/** A negative quantity goes back to the warehouse. */
function consumir(datos: Datos, consumo: Consumo, cantidad: number) {
  const { Articulo, Almacen } = consumo
  const ubicacion = datos.ubicaciones.find(fila => fila.Almacen.Id === Almacen?.Id)
  // Hours and travel are consumptions without a warehouse, so they find no location and move no
  // stock.
  if (!ubicacion) return
  // Goes to the first location of the warehouse, which need not be the one it was taken from.
  if (cantidad < 0) return void poner(datos, { Articulo, Partida: null, Cantidad: -cantidad }, ubicacion)
  comprobarExistencias(datos, consumo, cantidad)
  let falta = cantidad
  // Empties lines in turn until nothing is missing: 5 from lines of 3 and 4 takes 3 and then 2.
  // The lines were copied beforehand, so taking stock does not disturb the loop.
  for (const linea of deLoMismo(sueltas(datos), consumo))
    if (falta > 0) falta = redondear(falta - tomar(datos, linea.Id, Math.min(falta, linea.Cantidad)).Cantidad)
}

/**
 * Refuses on a finished job. The list returned is the job's own, so that removing from it counts.
 */
function consumoDe(datos: Datos, { Id, Id_ParteProduccion }: Consumo) {
  const { consumos } = parteAbierto(datos, Id_ParteProduccion)
  return { consumos, consumo: porId(consumos, Id) ?? rechazar('El artículo ya no está en el parte.') }
}

export const rutasArticulos = [
  get('/FetchWarehouses', ({ datos, numero }) =>
    parteDe(datos, numero('idParteProduccion')).idsAlmacen.map(id => porId(datos.almacenes, id)),
  ),
  get('/FetchRealConsumptions', ({ datos, numero }) => parteDe(datos, numero('idParteProduccion')).consumos),
  get(
    '/FetchExpectedConsumptions',
    ({ datos, numero }) => parteDe(datos, numero('idParteProduccion')).previstos,
  ),

  post<DatosParteReparacion>('/SaveArticles', ({ datos, body: { ParteProduccion } }) => {
    const parte = parteAbierto(datos, ParteProduccion.Id)
    const entradas = ParteProduccion.ParteProduccionReal?.DatosEntrada ?? []
    // Entries for the same article and warehouse are checked by their sum: with 5 left, two
    // entries of 3 would each fit, but together they are refused.
    for (const entrada of entradas) {
      // Written as a negation so that a missing or NaN quantity is refused as well.
      if (!(entrada.Cantidad > 0)) rechazar('La cantidad debe ser mayor que cero.')
      comprobarExistencias(
        datos,
        entrada,
        sumar(deLoMismo(entradas, entrada), fila => fila.Cantidad),
      )
    }
    for (const entrada of entradas) {
      const Almacen = porId(datos.almacenes, entrada.Almacen.Id)!
      const consumo = { ...entrada, Id: siguienteId(datos), Almacen, Id_ParteProduccion: parte.Id }
      consumir(datos, consumo, consumo.Cantidad)
      parte.consumos.push(consumo)
    }
    return aceptada()
  }),

  post<Consumo>('/ModifyQuantityConsumedArticle', ({ datos, body }) => {
    const { consumo } = consumoDe(datos, body)
    if (!(body.Cantidad > 0)) rechazar('La cantidad debe ser mayor que cero.')
    // Only the difference moves: from 5 to 2 gives back 3, and from 2 to 5 takes 3 more if they
    // are there. It has to be worked out before the new quantity is stored.
    consumir(datos, consumo, redondear(body.Cantidad - consumo.Cantidad))
    consumo.Cantidad = body.Cantidad
    return aceptada()
  }),

  post<Consumo>('/DeleteArticle', ({ datos, body }) => {
    const { consumos, consumo } = consumoDe(datos, body)
    // The whole quantity goes back before the line disappears from the job.
    consumir(datos, consumo, -consumo.Cantidad)
    quitar(consumos, consumo)
    return aceptada()
  }),
]
