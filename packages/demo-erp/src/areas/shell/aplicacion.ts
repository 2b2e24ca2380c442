/*
 * Answers what the app asks about itself: logo, updates and server information. All of these
 * routes are wrapped in `open` at the end.
 */
import { EMPTY_LOGO, versionText } from '@tillora/common/distribucion'
import { aceptada, get, open, rechazada } from '../../route'

/**
 * Numeric comparison puts 1.10 after 1.9, which plain text order would not.
 */
const esPosterior = (version: string, a: string) => version.localeCompare(a, 'en', { numeric: true }) > 0

export const rutasAplicacion = [
  get('/api/apps/ObtenerLogoCliente', ({ datos }) => datos.logos[0] ?? EMPTY_LOGO),

  get('/api/apps/ComprobarNuevaActualicionApp', ({ datos, query }) => {
    // Takes the last match in the array, so `versiones` has to run from old to new for it to be
    // the newest.
    const Tag = datos.versiones.findLast(v => esPosterior(versionText(v), query.versionInstalada ?? ''))
    return Tag ? { ...aceptada(), Tag } : rechazada('No hay ninguna versión posterior.')
  }),

  get('/files/updates/*', ({ datos, url }) =>
    datos.versiones.some(({ RutaDescarga }) => url.pathname.endsWith(RutaDescarga))
      ? new Response('The stand-in ERP has no real package to install.\n')
      : new Response(null, { status: 404 }),
  ),

  get('/api/apps/InfoApp', ({ headers }) =>
    headers.username && headers.password
      ? { Table1: [{ 'Server Name': 'DEMO-ERP', 'Database Name': 'LaVega' }] }
      : new Response(null, { status: 401 }),
  ),
].map(open)
