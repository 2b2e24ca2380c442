export const TipoComponentePersonalizacion = Object.freeze({
  Boton: 0,
  Texto: 1,
  Tabla: 2,
  Concatenacion: 3,
  Flag: 4,
})

/** What the ERP adds to one of the app's forms. */
export interface FormularioPersonalizable {
  Formulario: string
  ElementosPersonalizados?: ElementoPersonalizado[] | null
}

export interface ElementoPersonalizado {
  TipoComponente: number
  /** Of a flag, its name. */
  Valor?: string | null
  ComponentesDeAplicacion?: string[] | null
}

export interface ConsultaPersonalizacionApp {
  /** 0 a palletizing point, 1 a batch. */
  TipoEntidad: number
  ComponenteDeAplicacion: string
  Formulario: string
  Entidad: { Id: number }
}

type Kind = typeof TipoComponentePersonalizacion

interface Operacion {
  Nombre: string
  Orden?: number
  /** CSS declarations. */
  Estilos?: string | null
}

export interface BotonPersonalizado extends Operacion {
  TipoComponente: Kind['Boton']
  /** A file of the app's icon folder. */
  Icono?: string | null
  Valor?: number | string | null
  Deshabilitado?: number | boolean | string | null
  /** Absent counts as true. */
  ConfirmacionPreviaAccion?: boolean | null
  PreloaderBloqueante?: boolean
  /** Goes back to the ERP as it came. */
  AccionEjecucion: unknown
}

export interface ParPersonalizado {
  NombreColumna: string | null
  Valor?: string | number | boolean | null
}

export type OperacionPersonalizada =
  | BotonPersonalizado
  | (Operacion & { TipoComponente: Kind['Texto']; Valor: string | number | null })
  | (Operacion & { TipoComponente: Kind['Tabla']; Valor: Record<string, unknown>[] | null })
  | (Operacion & { TipoComponente: Kind['Concatenacion']; Valor: ParPersonalizado[] | null })
  | (Operacion & { TipoComponente: Kind['Flag']; Valor: string })

export interface OperacionesDeEntidad {
  Entidad: { Id: number }
  OperacionesPersonalizadas: OperacionPersonalizada[] | null
}
