import type { Entidad } from '@tillora/common/entidad'
import type { Bloqueo, Direccion as DireccionApp, Pais, Sujeto, TipoCliente } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { ArticuloElaborado } from '@tillora/common/traceability/caja'
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { DatoOrigen, Lote } from '@tillora/common/traceability/partida'
import type { DatoAuxiliar, PedidoVenta } from '@tillora/common/traceability/pedido'
import type { Ubicacion as UbicacionApp } from '@tillora/common/traceability/ubicacion'

// The records as the ERP keeps them. They name one another by id, 0 for none; replies are built from them.

export interface Direccion extends DireccionApp {
  /** "Envio" for a shipping address. */
  UsoDireccion: string
  UsoDefecto: boolean
}

export interface Cliente extends Entidad {
  Alias: string | null
  Direccion: string
  Sujeto: Sujeto & { Direcciones: Direccion[] }
  Pais: Pais
  TipoCliente: TipoCliente
  Id_Divisa: number
  Bloqueos: Bloqueo[]
}

export interface Almacen extends Entidad {
  AlmacenMovil: boolean
  IdGrupoEmpresarial: number
}

export interface Ubicacion extends Entidad {
  CodigoBarras: string
  Almacen: Almacen
}

/** Only a loose line has a location of its own. */
export type LineaExistencia = Existencia & { NumeroSerie?: string }

/** The order's lines hold this very record, so a change to it shows in all of them. */
export interface Pedido extends PedidoVenta {
  Cliente: Cliente
  DireccionEnvio: Direccion | null
  Fecha: string
  FechaEntrega: string
  /** 0 proposed, 1 firm, 2 rejected, 3 served. */
  EstadoPedido: number
  idCentro: number
  idAlmacen: number
}

export interface LineaPedido {
  Id: number
  Orden: number
  PedidoVenta: Pedido
  envasado: TipoEnvasadoElementoProduccion
  pales: number
  idOrdenProduccion: number
  prioridad?: number
  FechaEntrega: string
  lote: string
  observaciones: { pedido: string; linea: string; porte: string }
  datosAuxiliares: DatoAuxiliar[]
}

export interface Planificacion {
  Id: number
  idPunto: number
  idLineaPedido: number
  Orden: number
  /** Still to make, the one in progress included. */
  CantidadPalet: number
  /** 2 stopped, 3 produced. Otherwise it waits, or is in production while its point has a pallet of it. */
  estado?: 2 | 3
}

/** Pallets of a production order that belong to a line and are at none of its points yet. */
export interface Asignacion {
  idLineaPedido: number
  idLinea: number
  pales: number
}

/** The costs of a real production part, whose id it has. It exists once they have been started. */
export interface Coste {
  Id: number
  FechaInicio: string
  FechaFinal: string
  /** One for each start or resumption. */
  tramos: { FechaFinReal: string }[]
}

/** An output of a line's grader. */
export interface Salida extends Entidad {
  DescripcionCorta: string
  idLinea: number
  idPunto?: number
  enProduccion?: boolean
  idLineaPedido?: number
  envasado?: TipoEnvasadoElementoProduccion
}

/** `envases` and `kilos` are what is on the line: a recovery lowers them. */
export interface Volcado {
  Id: number
  idPuntoVolcado: number
  idPartida: number
  idPale: number
  idEnvase: number
  envases: number
  kilos: number
  FechaInicio: string
  FechaFin: string
  Lote: Lote | null
  fueraUso: boolean
  pedidos: { idLineaPedido: number; fueraUso: boolean }[]
}

export interface Pale {
  Id: number
  NumeroSerie: string
  CodigoBarrasPale: string
  FechaFabricacion: string
  Ubicacion: UbicacionApp | null
  /** Empty until it is first finished, and once it has been dumped or shipped. */
  Existencias: Existencia[]
  /** What it held when it was shipped. */
  expedido?: Existencia[]
  tag: string | null
  /** The batches from which a pallet of graded fruit was filled. */
  DatosOrigen?: DatoOrigen[]
  /** 0 for a pallet that was made at no palletizing point, such as one from the field. */
  idPunto: number
  idLineaPedido: number
  envasado: TipoEnvasadoElementoProduccion | null
}

/** A pallet from stock that is put by for an order line. One that is made for the line needs none. */
export interface Reserva {
  Id: number
  idPale: number
  idLineaPedido: number
  envases: number
  /** The pallet from which a transfer filled it. */
  idPaleOrigen: number
}

export interface Marcaje {
  Id: number
  idTrabajador: number
  idActividad: number
  idLinea: number
  FechaHora: string
  fueraDeLinea?: boolean
}

/** Containers that were filled from one batch of one source pallet. */
export interface Origen {
  idPale: number
  idPartida: number
  envases: number
}

/** A pallet in progress; the record goes when the pallet is finished or deleted. */
export interface Registro {
  Id: number
  idPunto: number
  idPale: number
  envasado: TipoEnvasadoElementoProduccion
  reabierto: boolean
  origenes: Origen[]
}

/** Only a box that was counted for a worker knows its line, its user and its workers. */
export interface Caja extends Pick<
  ArticuloElaborado,
  'Trabajadores' | 'UsuarioCreacion' | 'DatosPartidaOrigen'
> {
  idLinea?: number
  Id: number
  CodigoBarras: string
  Producto: Articulo
  Envase: Articulo
  Palet: Articulo
  Fecha: string
  idPale: number
}

export interface ActividadCaja {
  Id: number
  idCaja: number
  etiqueta: string
  idActividad: number
  idTrabajador: number
}

/** What would have come out of a printer. */
export type Etiqueta = { idPale: number } | { idPartida: number; envases: number; kilos: number }
