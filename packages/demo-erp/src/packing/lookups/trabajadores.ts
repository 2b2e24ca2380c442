/*
 * Serves workers, their photos, activities and production lines, plus the workers present on a
 * line at a given moment. Searches by text or code go through `filtrar`, and photos are drawn on
 * the spot as SVG from the id alone, so they need no stored image.
 */
import type { Sujeto } from '@tillora/common/sujetos'
import { filtrar } from '../../procedure'
import { below, get, post, rechazar } from '../../route'
import { enHoraLocal } from '../fechas'
import { trabajadoresEnLinea } from '../personal'

/** A silhouette; every fourth worker has no photo. */
function fotoDe({ Id }: Sujeto) {
  // Ids 4, 8, 12 and so on get null, which lets callers meet the case of a missing picture.
  if (Id % 4 === 0) return null
  // The hue depends only on the id, so a worker keeps the same colour: id 7 gives 469 % 360 = 109.
  // Neighbouring ids land 67 degrees apart.
  const fondo = `<rect width="96" height="96" fill="hsl(${(Id * 67) % 360} 35% 45%)"/>`
  const figura = '<g fill="#fff"><circle cx="48" cy="36" r="17"/><circle cx="48" cy="96" r="37"/></g>'
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">${fondo}${figura}</svg>`
  // `btoa` throws on characters above U+00FF. The drawing is plain ASCII; putting a name into it
  // could break that.
  return { Archivo: `data:image/svg+xml;base64,${btoa(svg)}` }
}

export const rutasTrabajadores = [
  ...below('/api/Presencia', [
    get('/Trabajadores', ({ datos, query: { filtro = '' } }) =>
      filtrar(datos.trabajadores, `q:${filtro}`, ({ Codigo, Sujeto }) => ({
        Codigo,
        Nombre: Sujeto.NombreSujeto,
      })),
    ),
    post<Sujeto[]>('/ObtenerFotosPerfilSujetos', ({ body }) =>
      body.map(sujeto => ({ ...sujeto, ImagenPerfil: fotoDe(sujeto) })),
    ),
  ]),
  ...below('/api/Produccion', [
    get('/ActividadesAutorizadas', ({ datos }) => datos.actividades),
    get('/ObtenerActividadesProduccionPorCodigo', ({ datos, query }) =>
      filtrar(datos.actividades, `code:${query.codigo ?? ''}`),
    ),
    get('/ObtenerLineasDeProduccionAutorizadas', ({ datos }) => datos.lineas),
    get('/ObtenerLineasProduccionPorCodigo', ({ datos, query }) =>
      filtrar(datos.lineas, `code:${query.codigo ?? ''}`),
    ),
    get('/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha', ({ datos, query, numero }) => {
      // The moment is rewritten as local time without a zone, the form the ERP uses. Without
      // `fechaMomento`, dayjs takes the present.
      const enLinea = trabajadoresEnLinea(datos, numero('idLineaProduccion'), enHoraLocal(query.fechaMomento))
      // An empty line is answered with a refusal, not with an empty list.
      return enLinea.length ? enLinea : rechazar('No hay trabajadores en la línea.')
    }),
  ]),
]
