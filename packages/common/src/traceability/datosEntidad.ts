export interface DatoAdjunto {
  Id: number
  Texto: string | null
  /** The file in base64, without a data prefix. */
  Archivo: string | null
  /** The file's path on the server, which runs through "wwwroot". */
  RutaImagenVinculada: string | null
}

export const TipoDatoComplementario = { Texto: 0, Fecha: 1, Numero: 2, Lista: 4 } as const

export type ValorComplementario = string | number | null

export interface DatoComplementario {
  Id: number
  Codigo: string
  Nombre: string
  Valor: ValorComplementario
  TipoDatoComplementario?: number
  Requerido?: boolean
  ListaValoresParaSeleccion?: ValorComplementario[] | null
}
