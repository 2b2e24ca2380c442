/*
 * Lists the workers, whole or by a text sought in code and name together; an empty text finds them
 * all.
 */
import { below, get } from '../route'

export const rutasTrabajadores = below('/api/Presencia', [
  get('/ObtenerTrabajadores', ({ datos }) => datos.trabajadores),

  get('/BuscarTrabajadores', ({ datos, query: { cadenaBusqueda = '' } }) =>
    datos.trabajadores.filter(({ Codigo, Sujeto }) =>
      `${Codigo} ${Sujeto.NombreSujeto}`.toLowerCase().includes(cadenaBusqueda.toLowerCase()),
    ),
  ),
])
