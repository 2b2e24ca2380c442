import type { ParametroSP } from '@tillora/common/respuesta'
import { asList, request } from './api'

/** Asks for the rows as ERP entities in JSON. */
const TipoRespuesta = 2

export const callExecuteSPERP = <Row>(NombreSP: string, Parametros: ParametroSP[], EntidadMapear: string) =>
  asList<Row>(
    request({
      method: 'POST',
      url: '/api/EjecutarSPERP',
      data: { Parametros, NombreSP, TipoRespuesta, EntidadMapear },
    }),
  )
