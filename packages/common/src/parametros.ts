/** One server parameter, as asked for and, with `Valor`, as answered. */
export interface ParametroConfiguracion {
  Codigo: string
  LugarDefinicionParametro: number
  Componente?: string
  CodigoCasoUso?: string
  NombreEntidad?: string
  CampoBusqueda?: string
  Valor?: unknown
}
