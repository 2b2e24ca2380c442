/** A signature. */
export interface Imagen {
  Id?: number
  /** Who signed: "#ReceptorMercancia" or "#CargadorMercancia". */
  Nombre: string
  /** A data URL. */
  Archivo: string
}
