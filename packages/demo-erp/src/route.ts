import type { Respuesta, RespuestaValidacion } from '@tillora/common/respuesta'
import type { Datos } from './data'

export interface Peticion<Body = unknown> {
  datos: Datos
  /** Code of the signed-in user; empty on an open route. */
  usuario: string
  query: Record<string, string | undefined>
  /** A query value as a number, 0 when it is missing. */
  numero: (name: string) => number
  body: Body
  headers: Record<string, string | undefined>
  url: URL
}

export interface Ruta {
  method: string
  path: string
  /** Answers without a token. */
  open?: boolean
  /** Refuses in the lower-case envelope. */
  lowerCase?: boolean
  /** A `Response` goes out as it is, anything else as JSON. */
  handle: (peticion: Peticion<never>) => unknown
}

const route =
  (method: string) =>
  <Body = unknown>(path: string, handle: (peticion: Peticion<Body>) => unknown): Ruta => ({
    method,
    path,
    handle,
  })

export const get = route('GET')
export const post = route('POST')
export const del = route('DELETE')
export const open = (ruta: Ruta): Ruta => ({ ...ruta, open: true })
export const lowerCase = (ruta: Ruta): Ruta => ({ ...ruta, lowerCase: true })

/** Puts one root in front of the paths. */
export const below = (root: string, rutas: Ruta[]) => rutas.map(ruta => ({ ...ruta, path: root + ruta.path }))

export const aceptada = <Carga>(carga?: Carga): Respuesta<Carga> => ({
  Valor: true,
  Mensaje: carga === undefined ? '' : JSON.stringify(carga),
})

export const rechazada = (Mensaje: string, Codigo?: string | number): Respuesta<never> => ({
  Valor: false,
  Mensaje,
  Codigo,
})

export const valida = <Tag>(tag?: Tag): RespuestaValidacion<Tag> => ({ valor: true, mensaje: '', tag })

export const invalida = (mensaje: string): RespuestaValidacion<never> => ({ valor: false, mensaje })

/** Thrown anywhere in a route, it is answered as a refusal in the route's envelope. */
export class Rechazo extends Error {
  constructor(
    mensaje: string,
    readonly codigo?: string | number,
  ) {
    super(mensaje)
  }
}

export function rechazar(mensaje: string, codigo?: string | number): never {
  throw new Rechazo(mensaje, codigo)
}

/** For requests whose records are judged one by one: a refusal of this one is its verdict. */
export function veredictoDe(work: () => void) {
  try {
    work()
    return valida()
  } catch (error) {
    if (error instanceof Rechazo) return invalida(error.message)
    throw error
  }
}
