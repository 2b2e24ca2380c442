/** A signature. */
export interface Imagen {
  Id?: number
  /** Who signed: "#ReceptorMercancia" or "#CargadorMercancia". */
  Nombre: string
  /** A data URL from the ERP; its bare Base64 content on the way there. */
  Archivo: string
}
