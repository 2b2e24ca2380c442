/*
 * Runs a stored procedure by the name in the request body, whatever its letter case, and returns
 * its rows.
 */
import type { ParametroSP } from '@tillora/common/respuesta'
import { procedimientos } from '../procedures'
import { post } from '../route'

const isSameName = (a: string, b: string) => a.toLowerCase() === b.toLowerCase()

export const rutasProcedimientos = [
  post<{ NombreSP: string; Parametros: ParametroSP[] }>('/api/EjecutarSPERP', ({ body, datos, usuario }) => {
    // The empty array lets the destructuring pass when no name fits; run is then undefined.
    const [, run] = Object.entries(procedimientos).find(([name]) => isSameName(name, body.NombreSP)) ?? []
    if (!run) return Response.json({ Mensaje: `Unknown procedure ${body.NombreSP}` }, { status: 404 })

    // A missing or null value reads as empty text, while 0 stays "0".
    const parametro = (name: string) =>
      String(body.Parametros.find(({ NombreParametro }) => isSameName(NombreParametro, name))?.Valor ?? '')
    return run({ datos, usuario, parametro })
  }),
]
