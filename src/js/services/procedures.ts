import type { ParametroSP } from '@tillora/common/respuesta'
import { Log } from '@/js/common/BKDebuggingSupport'
import { asList, request } from './api'

/** Asks for the rows as ERP entities in JSON. */
const TipoRespuesta = 2

export function callExecuteSPERP<Row>(
  NombreSP: string,
  Parametros: ParametroSP[],
  EntidadMapear: string,
  toRows = asList<Row>,
) {
  Log({ name: 'callExecuteSPERP' }, NombreSP)
  return toRows(
    request({
      method: 'POST',
      url: '/api/EjecutarSPERP',
      data: { Parametros, NombreSP, TipoRespuesta, EntidadMapear },
    }),
  )
}
