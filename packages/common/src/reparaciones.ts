/*
 * Describes repair parts in two styles: flat rows, where `WorkPart` holds the columns shared by
 * the list item and the detail, and nested records for customers, stock, entries and writes.
 * `ArticuloReparacion` is the article in stock, planned and real entries and new lines alike.
 * These are types only, so nothing here checks a reply at run time.
 */
import type { ConId, Entidad } from './entidad'
import type { Trabajador } from './sujetos'
import type { Articulo } from './traceability/articulo'

export interface WorkPart {
  Id_ParteProduccion: number
  Id_OrdenProduccion: number
  Id_ParteProduccionEstado: number
  Codigo_ParteProduccionEstado: string
  Nombre_ParteProduccionEstado: string
  /** Hexadecimal. */
  Color_ParteProduccionEstado: string
  NombreArticulo: string
  Prioridad: number
  ObservacionesOrden: string
  /**
   * Null is allowed here, so test it before making a date of it: `new Date(null)` gives 1970 and
   * no error.
   */
  FechaFinalizacionOrden: string | null
  NombreCliente: string
  NumeroSerie: string
  Id_TrabajadorPropietario: number
  NumeroTrabajadoresActivos: number
  NumeroTrabajadoresPrevistos: number
  /** 0 or 1, as is `TieneIntervencionActiva`. */
  TrabajosEnDomicilio: number
  TieneIntervencionActiva: number
}

/** A repair part in a list. */
export interface WorkPartItem extends WorkPart {
  Fecha: string
  Serie: string
  Numero: number
  FechaInicio: string | null
  NombreTrabajadorCompleto: string
  DireccionClienteCompleta: string | null
  /**
   * Compare with null, not by truthiness: 0 is a valid latitude or longitude, and a valid
   * distance.
   */
  Latitud: number | null
  Longitud: number | null
  Distancia: number | null
  FirmaParte: string | null
  FirmaAlbaran: string | null
}

/**
 * Not interchangeable with `WorkPartItem`: series and number carry the suffix `Parte` or `Orden`
 * here, and `FechaInicio` cannot be null.
 */
export interface WorkPartDetails extends WorkPart {
  SerieParte: string
  NumeroParte: number
  ObservacionesParte: string
  SerieOrden: string
  NumeroOrden: number
  Id_Articulo: number
  FechaInicio: string
}

export interface PuestoTrabajo {
  Id: number
  Descripcion: string
}

export interface DireccionReparacion {
  Id: number
  Direccion: string
}

export interface ClienteReparacion {
  Id: number
  Codigo: string
  Sujeto: { NombreCompleto: string; Direcciones?: DireccionReparacion[] | null }
}

export interface ArticuloReparacion extends Articulo {
  /** A miscellaneous article: each line has a price and a description of its own. */
  TipoVarios?: boolean
}

/** What a warehouse has of an article. */
export interface ExistenciaReparacion {
  Id: number
  Articulo: ArticuloReparacion
  Almacen: Entidad
  Cantidad: number
}

export interface ArticuloNumeroSerie {
  Id: number
  NumeroSerie: string
  InfoProducto?: Entidad | null
}

export interface Maquina {
  Id_Almacen: number
  Id_Articulo: number
  NumeroSerie: string
  Codigo: string
  Nombre: string
  NombreAlmacen: string
}

/** An earlier repair of a machine. */
export interface ParteDeMaquina {
  /**
   * The keys of this record start in lower case, unlike those of `Maquina`.
   */
  idParte: number
  serieParte: string
  fechaParte: string
  observacionesOrden: string
}

/**
 * Warehouse and article may each be missing or null, whereas a `NuevaEntrada` must have both.
 */
export interface ParteProduccionPrevistoEntrada {
  Almacen?: Entidad | null
  Articulo?: ArticuloReparacion | null
  Cantidad: number
}

/** The record has more fields, and goes back to the ERP whole. */
export interface ParteProduccionRealEntrada extends ParteProduccionPrevistoEntrada {
  Id: number
  Observaciones?: string | null
}

export interface NuevaEntrada {
  Id?: number
  Almacen: ConId
  Articulo: ArticuloReparacion
  Cantidad: number
  Observaciones: string
  Precio: number
}

/** Each write fills only its own members. */
export interface DatosParteReparacion {
  /**
   * The one required member, though an empty object satisfies it, since all its own fields are
   * optional.
   */
  ParteProduccion: {
    Id?: number
    Fecha?: string
    Descripcion?: string
    ParteProduccionReal?: {
      Id?: number
      /**
       * `PuestoTrabajo` may be null but not left out. These entries pair a worker's id with a
       * workplace; the outer `Trabajadores` holds whole workers.
       */
      Trabajadores?: { Trabajador: ConId; PuestoTrabajo: ConId | null }[]
      DatosEntrada?: NuevaEntrada[]
    }
  }
  Trabajadores?: Trabajador[]
  Cliente?: ClienteReparacion
  ArticuloOrdenProduccion?: Entidad | null
  ArticuloNumeroSerie?: ArticuloNumeroSerie | null
  ActividadProduccion?: Entidad | null
  TipoLugarProduccionParaReparaciones?: number
  Direccion?: DireccionReparacion | null
  LineaProduccion?: Entidad | null
}
