/*
 * Serves the raw materials, their batches with the kilos left, and the records of what a
 * production line has used. A new record is checked and converted before it is stored, and one
 * without an end counts as still in use, which the query by moment relies on.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { NuevoArticuloUtilizado, PartidaEntrada } from '@tillora/common/production/materiaPrima'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { articulosDeTipo, lineaDe, porId, quitar, siguienteId, sumar } from '../../packing/buscar'
import { existenciasDePartida } from '../../packing/existencias'
import { enHoraLocal } from '../../packing/fechas'
import { filtrar } from '../../procedure'
import { below, del, get, post, rechazar } from '../../route'

/**
 * Raw material is recognised by its name: the product must contain "de campo" or "a granel" in
 * lower case, so renaming an article can drop it from these lists.
 */
export const materiasPrimas = (datos: Datos) =>
  articulosDeTipo(datos, '2').filter(({ Nombre }) => /de campo|a granel/.test(Nombre))

/** The batches of raw material, with the kilos that are left of them. */
function partidasEntrada(datos: Datos, texto = '') {
  // The search text is put in upper case and matched anywhere in Serie/Numero, so an empty one
  // matches every batch. Containers in a batch's stock add 0 to its kilos.
  const articulos = materiasPrimas(datos)
  return datos.partidas
    .filter(
      ({ Serie, Numero, Articulo }) =>
        porId(articulos, Articulo?.Id ?? 0) && `${Serie}/${Numero}`.includes(texto.toUpperCase()),
    )
    .map((Partida): PartidaEntrada => ({
      Partida,
      Cantidad: sumar(existenciasDePartida(datos, Partida.Id), ({ Articulo, Cantidad }) =>
        Articulo.TipoArticulo === 'Producto' ? Cantidad : 0,
      ),
    }))
}

function comoRegistro(datos: Datos, nuevo: NuevoArticuloUtilizado) {
  const inicio = enHoraLocal(nuevo.FechaInicioProduccion)
  // A missing end skips the check below and is stored as FECHA_VACIA, the mark of a record still
  // in use.
  const fin = nuevo.FechaFinProduccion && enHoraLocal(nuevo.FechaFinProduccion)
  if (fin && fin < inicio) rechazar('El fin no puede ser anterior al inicio.')
  const LineaProduccion = lineaDe(datos, nuevo.LineaProduccion.Id)
  return {
    ...nuevo,
    Id: siguienteId(datos),
    LineaProduccion,
    FechaInicioProduccion: inicio,
    FechaFinProduccion: fin ?? FECHA_VACIA,
  }
}

export const rutasKilos = below('/api/Produccion', [
  get('/ArticulosMateriaPrima', ({ datos, query }) =>
    filtrar(materiasPrimas(datos), query.filtroBusqueda ?? ''),
  ),
  get('/PartidasEntrada', ({ datos }) => partidasEntrada(datos).filter(({ Cantidad }) => Cantidad)),
  get('/ObtenerPartidaEntradaPorSerieNumero', ({ datos, query }) =>
    partidasEntrada(datos, query.cadenaSerieNumero),
  ),

  // Those still in use, and those that ended, in the 24 hours from that moment on; all of them without one.
  get('/LineaProduccionArticuloUtilizadoXFechaXLinea', ({ datos, query, numero }) => {
    const deLaLinea = datos.registrosKilos.filter(
      ({ LineaProduccion }) => LineaProduccion.Id === numero('idLineaProduccion'),
    )
    if (!query.fechaMomento) return deLaLinea
    const [desde, hasta] = [
      enHoraLocal(query.fechaMomento),
      enHoraLocal(dayjs(query.fechaMomento).add(1, 'day')),
    ]
    // The window includes its start but not its end. From 08:00, a record that ended at 07:59 is
    // left out, one that ended at 08:00 is kept, and an open one begun a week before is kept too.
    return deLaLinea.filter(({ FechaInicioProduccion: inicio, FechaFinProduccion: fin }) =>
      fin === FECHA_VACIA ? inicio < hasta : fin >= desde && fin < hasta,
    )
  }),

  post<NuevoArticuloUtilizado[]>('/LineaProduccionArticuloUtilizado', ({ datos, body }) => {
    // The whole body is converted before the push, so one rejected record means that none is
    // added.
    datos.registrosKilos.push(...body.map(nuevo => comoRegistro(datos, nuevo)))
    return null
  }),

  del<{ Id: number }[]>('/LineaProduccionArticuloUtilizado', ({ datos, body }) => {
    // All the ids are resolved first: a missing one rejects the call before anything is removed.
    const registros = body.map(
      ({ Id }) => porId(datos.registrosKilos, Id) ?? rechazar('El registro ya no existe.'),
    )
    for (const registro of registros) quitar(datos.registrosKilos, registro)
    return null
  }),
])
