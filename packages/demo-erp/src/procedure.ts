import type { ParametroSP } from '@tillora/common/respuesta'
import type { Datos } from './data'
import { post } from './route'

export interface Llamada {
  datos: Datos
  usuario: string
  /** A parameter as text, whatever the letter case of its name; empty when it is missing. */
  parametro: (name: string) => string
}

/** Stored procedures by name; each gives its rows. */
export type Procedimientos = Record<string, (llamada: Llamada) => unknown[]>

/** The one operation that runs them all; `procedures` has their names in lower case. */
export const procedureRoute = (procedures: Map<string, Procedimientos[string]>) =>
  post<{ NombreSP: string; Parametros: ParametroSP[] }>('/api/EjecutarSPERP', ({ body, datos, usuario }) => {
    const run = procedures.get(body.NombreSP.toLowerCase())
    if (!run) return Response.json({ Mensaje: `Unknown procedure ${body.NombreSP}` }, { status: 404 })

    const valores = new Map(body.Parametros.map(fila => [fila.NombreParametro.toLowerCase(), fila.Valor]))
    return run({ datos, usuario, parametro: name => String(valores.get(name.toLowerCase()) ?? '') })
  })

interface Textos {
  Codigo?: string | null
  Nombre?: string | null
  CodigoBarras?: string | null
  /** An article may have several. */
  CodigosBarras?: { Codigo: string }[] | null
}

const plano = (texto?: string | null) => (texto ?? '').normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()

/**
 * The usual filter: "q:" text, "code:" a whole code, "barcode:" or "cb:" a barcode, "id:" or "Ids:" a list of ids.
 * Without a value, all rows. `textosDe` is for rows that name their code and name otherwise.
 */
export function filtrar<Row extends { Id: number }>(
  rows: Row[],
  filtro: string,
  textosDe = (row: Row) => row as Textos,
) {
  const [, prefijo, valor = ''] = /^(?:(\w+):)?(.*)$/s.exec(plano(filtro)) ?? []
  if (!valor) return rows
  if (prefijo === 'id' || prefijo === 'ids') {
    const ids = valor.split(',').map(Number)
    return rows.filter(({ Id }) => ids.includes(Id))
  }
  return rows.filter(row => {
    const { Codigo, Nombre, CodigoBarras, CodigosBarras } = textosDe(row)
    if (prefijo === 'code') return plano(Codigo) === valor
    if (prefijo === 'barcode' || prefijo === 'cb')
      return (
        CodigosBarras?.some(fila => plano(fila.Codigo) === valor) ?? plano(CodigoBarras ?? Codigo) === valor
      )
    return plano(`${Codigo ?? ''} ${Nombre ?? ''}`).includes(valor)
  })
}
