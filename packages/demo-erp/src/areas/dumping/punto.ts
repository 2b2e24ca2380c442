/*
 * Keeps two settings of dump points: the default lines of each user, and the links from a point to
 * the elements of its line. The links are read as one row per element, linked or not, and the app
 * posts such rows back to open or close them.
 */
import type { UsuarioLineaProduccion } from '@tillora/common/traceability/linea'
import type { PuntoVolcadoElementoProduccion } from '@tillora/common/traceability/volcado'
import { lineaDe, siguienteId } from '../../packing/buscar'
import { aceptada, below, get, post } from '../../route'
import { lineaDelVolcador, VOLCADO } from './entradas'

/** The app sends the record back as it came, so it can carry its point and type. */
type Enlace = PuntoVolcadoElementoProduccion & { idPuntoVolcado: number; tipo: number }

const SALIDA = 1

export const rutasPunto = below(VOLCADO, [
  post<UsuarioLineaProduccion[]>('/GuardarUsuarioLineaProduccion', ({ datos, usuario, body }) => {
    // Only rows marked as default are kept. The line must exist, while a missing point is stored
    // as 0.
    const suyas = body
      .filter(({ LineaPorDefecto }) => LineaPorDefecto)
      .map(fila => ({
        usuario,
        idLinea: lineaDe(datos, fila.LineaProduccion?.Id ?? 0).Id,
        idPuntoVolcado: fila.PuntoVolcadoDefecto?.Id ?? 0,
        confirmacion: fila.ConfirmacionPreviaVolcado,
      }))
    // The user's rows are replaced as a whole, so a body with no default row clears them. Other
    // users' rows stay.
    datos.lineasPorDefecto = [...datos.lineasPorDefecto.filter(fila => fila.usuario !== usuario), ...suyas]
    return aceptada()
  }),

  get('/SalidaProduccionxLineaProduccionPuntoVolcado', ({ datos, numero }) => {
    const idPuntoVolcado = numero('idPuntoVolcado')
    const tipo = numero('TipoElementoProduccion')
    const linea = lineaDelVolcador(datos, idPuntoVolcado)
    const elementos =
      tipo === SALIDA
        ? datos.salidas.filter(({ idLinea }) => idLinea === linea.Id)
        : (linea.PuntosDePaletizado ?? [])
    // Point and type must both match, because outputs and palletizing points can have the same
    // ids.
    const enlaces = datos.enlacesPuntoVolcado.filter(
      fila => fila.idPuntoVolcado === idPuntoVolcado && fila.tipo === tipo,
    )
    // An element without a link goes out with Id 0 and no FechaInicio. If it has two links, the
    // first is shown, and closing that one brings up the second.
    const Tag = elementos.map((Elemento): Enlace => {
      const { Id = 0, FechaInicio = null } =
        enlaces.find(({ idElemento }) => idElemento === Elemento.Id) ?? {}
      return { Id, idPuntoVolcado, tipo, ElementoProduccion: { Elemento }, FechaInicio, FechaFin: null }
    })
    return { ...aceptada(), Tag }
  }),

  // Nothing stops a second link for the same element, so that a double shows.
  post<Enlace[]>('/GuardarPuntosVolcadoElementoProduccion', ({ datos, body }) => {
    // A FechaFin closes the link with that Id. A row without one adds a link under a new Id,
    // whatever Id it came with. Rows are taken in order, so one body can close a link and open
    // another.
    for (const { Id, idPuntoVolcado, tipo, ElementoProduccion, FechaInicio, FechaFin } of body)
      if (FechaFin) datos.enlacesPuntoVolcado = datos.enlacesPuntoVolcado.filter(fila => fila.Id !== Id)
      else {
        const idElemento = ElementoProduccion.Elemento.Id
        datos.enlacesPuntoVolcado.push({
          Id: siguienteId(datos),
          idPuntoVolcado,
          tipo,
          idElemento,
          FechaInicio,
        })
      }
    return aceptada()
  }),
])
