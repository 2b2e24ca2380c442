/** Only those that differ from the app's defaults. The ERP holds most values as text. */
export const createParametros = (): { Codigo: string; Valor: unknown }[] => [
  { Codigo: 'PermitirEstablecerEntornoDeTrabajo', Valor: 'true' },
  { Codigo: 'ForzarVisibilidadBarraInformativa', Valor: 'true' },
  { Codigo: 'EnvasadoPorDefectoPaletRecoleccion', Valor: 'CA-04' },
  { Codigo: 'EnvasadoPorDefectoMarca', Valor: 'VEGA' },
]
