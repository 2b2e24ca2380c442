import type { TipoEntidadPrioridadProduccion } from '@tillora/common/enumsProduccion'

export interface Parada {
  Id: number
  idLinea: number
  idMotivo: number
  FechaInicio: string
  FechaFin: string
  finalizada: boolean
}

export interface Prioridad {
  Id: number
  TipoEntidad: TipoEntidadPrioridadProduccion
  idEntidad: number
  Prioridad: number
}

/** What a line has yielded with a container, for one product or (`idArticulo` 0) only for its family. */
export interface Historico {
  idLinea: number
  idArticulo: number
  idFamilia: number
  idEnvase: number
  NroOperariosOptimos: number
  MediaEnvaseHoraOperario: number
}

export const crearRegistros = () => ({
  paradas: [] as Parada[],
  prioridades: [] as Prioridad[],
  historicos: [] as Historico[],
  /** The hours between which a line works. Line 0 stands for all those without an entry. */
  turnosLinea: [{ idLinea: 0, desde: 6, hasta: 22 }],
  motivosParada: [
    { Id: 1, Codigo: 'AVE', Descripcion: 'Avería' },
    { Id: 2, Codigo: 'LIM', Descripcion: 'Limpieza' },
    { Id: 3, Codigo: 'FOR', Descripcion: 'Cambio de formato' },
    { Id: 4, Codigo: 'FRU', Descripcion: 'Falta de fruta' },
  ],
})
