import type { ModoPartidaPuntoPaletizado, TipoFinPaletPuntoPaletizado } from './enumeradosTA'
import type { ElementoPaleEnProduccion } from './paletizado'
import type { LineaPedidoVenta } from './pedido'
import type { ConId, Entidad } from '../entidad'
import type { Ubicacion } from './ubicacion'

export interface LineaProduccion extends Entidad {
  DescripcionCorta: string
  Almacen?: ConId | null
  PuntosDeVolcado?: PuntoVolcado[] | null
  PuntosDePaletizado?: PuntoPaletizado[] | null
  /** The outside integration device. Only null means that there is none. */
  DispositivoBaseDatos?: ConId | null
  GenerarLotesEnVolcado?: boolean
  AsignarDatosOrigenPorPedido?: boolean
  /** 0 unless the line packs the harvest of a farm. */
  Id_FincaRelacionada: number
  UsoNumTrabajadoresManual?: boolean
  ZonasAutorizadasAseos?: ConId[]
  /** How many workers may be out of the line at once. */
  TrabajadoresFueraLineaAutorizados?: number
}

export interface PuntoVolcado extends Entidad {
  DescripcionCorta: string
  LineaProduccion?: LineaProduccion | null
  AsociarLineaPedido?: boolean
  PermitirAsignarElementoProduccionAPP?: boolean
  /** Set on the device. */
  LineasPedidoVentaAsociadas?: LineaPedidoVenta[]
}

export interface PuntoPaletizado extends Entidad {
  DescripcionCorta: string
  UsoEnIntegracion: boolean
  /** Works with unique box codes. */
  UtilizarUIC: boolean
  TipoFinPalet: TipoFinPaletPuntoPaletizado
  ModoPartida?: ModoPartidaPuntoPaletizado
  AsignarTagNFC: boolean
  AsignacionManualDatosOrigenCajas: boolean
  PermiteRegistroProductividadTrabajadores: boolean
  UbicacionDefectoPalesProducidos: Ubicacion | null
  UbicacionPalesProducidos: Ubicacion | null
  PermitirModificarUbicacion: boolean
  AdmiteMixtos: boolean
  /** Set on the device. */
  PaleActivo?: ElementoPaleEnProduccion | null
}

/** A line on which the user may work, with their defaults for it. */
export interface UsuarioLineaProduccion {
  Id: number
  LineaProduccion: LineaProduccion | null
  LineaPorDefecto: boolean
  PuntoVolcadoDefecto: PuntoVolcado | null
  ConfirmacionPreviaVolcado: boolean
}
