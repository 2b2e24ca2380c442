import type { Entidad } from '@tillora/common/entidad'
import type { ArticuloReparacion, ParteProduccionPrevistoEntrada } from '@tillora/common/reparaciones'

export const ESTADOS = {
  taller: { Id: 1, Codigo: 'TAL', Nombre: 'En taller', Color: 'FFFFFF' },
  calle: { Id: 2, Codigo: 'AVI', Nombre: 'Avisado', Color: 'FFFFFF' },
  trayecto: { Id: 3, Codigo: 'DES', Nombre: 'De camino', Color: 'FFE3C2' },
  enCurso: { Id: 4, Codigo: 'CUR', Nombre: 'En curso', Color: 'FF8F1F' },
  valorado: { Id: 5, Codigo: 'VAL', Nombre: 'Valorado', Color: '' },
  finalizado: { Id: 6, Codigo: 'FIN', Nombre: 'Finalizado', Color: 'C9ECD2' },
}

/** A machine. One that has just been given its number belongs to no customer. */
export interface NumeroSerie {
  Id: number
  NumeroSerie: string
  InfoProducto: Entidad
  idCliente: number
  idAlmacen: number
}

export interface Intervencion {
  Id: number
  idTrabajador: number
  idPuesto: number | null
  idLinea: number
  tipo: 'trayecto' | 'trabajo'
  inicio: string
  fin: string | null
}

export interface Consumo {
  Id: number
  /** None for hours and travel. */
  Almacen: Entidad | null
  Articulo: ArticuloReparacion
  Cantidad: number
  Observaciones: string
  Precio: number
  /** Unknown to the app, which must send it back all the same. */
  Id_ParteProduccion: number
}

export interface Albaran {
  Id: number
  valorado: boolean
  firma: string | null
  envios: { correos: string[]; modificados: boolean }[]
}

export interface ParteReparacion {
  Id: number
  Numero: number
  estado: keyof typeof ESTADOS
  Fecha: string
  FechaInicio: string | null
  FechaFin: string | null
  Prioridad: number
  idCliente: number
  /** None in the workshop. */
  direccion: string | null
  coordenadas: [latitud: number, longitud: number] | null
  idMaquina: number
  /** The first is responsible for it. */
  idsTrabajador: number[]
  idsAlmacen: number[]
  idsLinea: number[]
  observacionesOrden: string
  observacionesParte: string
  previstos: ParteProduccionPrevistoEntrada[]
  consumos: Consumo[]
  intervenciones: Intervencion[]
  /** How many of them the latest valuation has counted. */
  intervencionesValoradas?: number
  firma: string | null
  requiereFirma: boolean
  albaran: Albaran | null
}

export interface Tickaje {
  idTrabajador: number
  idPuesto: number
  inicio: string
  fin: string | null
}
