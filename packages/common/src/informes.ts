export interface ParametroImpreso {
  Id: number
  Nombre: string
  Descripcion?: string | null
  Comentarios?: string | null
  /** "String", "Decimal", "Int32", "Int64", "DateTime" or "Boolean"; there are others. */
  TipoParametro: string
  Visible: boolean
  SolicitarSiempre: boolean
  Valor: string | number | boolean | null
}

/** A report. It goes back to the ERP whole, with the fields that the app does not know. */
export interface ImpresoAplicacion {
  Nombre: string
  Parametros?: ParametroImpreso[] | null
}

export interface GrupoImpresos {
  Codigo: string
  Nombre: string
  ImpresosAplicacion: ImpresoAplicacion[]
}
