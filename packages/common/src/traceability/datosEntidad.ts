export interface DatoAdjunto {
  Id: number
  Texto: string
  /** The file in base64, without a data prefix. */
  Archivo: string | null
  /** Its path on the server, which runs through "wwwroot". */
  RutaImagenVinculada: string | null
}

export interface DatoComplementario {
  Id: number
  Codigo: string
  Nombre: string
  Valor: string | null
  ListaValoresParaSeleccion?: string[] | null
}
