import type { Datos } from './data'

export interface Llamada {
  datos: Datos
  usuario: string
  /** A parameter as text, whatever the letter case of its name; empty when it is missing. */
  parametro: (name: string) => string
}

/** Stored procedures by name; each gives its rows. */
export type Procedimientos = Record<string, (llamada: Llamada) => unknown[]>

interface Buscable {
  Id: number
  Codigo?: string | null
  Nombre?: string | null
}

const plano = (texto?: string | null) => (texto ?? '').normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()

/** The usual filter: "q:" text, "code:" a whole code, "id:" or "Ids:" a list of ids. Without a value, all rows. */
export function filtrar<Row extends Buscable>(rows: Row[], filtro: string) {
  const [, prefijo, valor = ''] = /^(?:(\w+):)?(.*)$/s.exec(plano(filtro)) ?? []
  if (!valor) return rows
  if (prefijo === 'id' || prefijo === 'ids')
    return rows.filter(({ Id }) => valor.split(',').includes(`${Id}`))
  if (prefijo === 'code') return rows.filter(({ Codigo }) => plano(Codigo) === valor)
  return rows.filter(({ Codigo, Nombre }) => plano(`${Codigo ?? ''} ${Nombre ?? ''}`).includes(valor))
}
