import { below, get } from '../../route'

export const rutasTrabajadores = below('/api/Presencia', [
  get('/Trabajadores', ({ datos, query: { filtro = '' } }) =>
    datos.trabajadores.filter(({ Codigo, Sujeto }) =>
      `${Codigo} ${Sujeto.NombreSujeto}`.toLowerCase().includes(filtro.toLowerCase()),
    ),
  ),
])
