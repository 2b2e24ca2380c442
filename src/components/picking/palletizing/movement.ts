import { TipoMovimientoPicking } from '@tillora/common/traceability/enumeradosTA'
import { cantidadOf, existenciasOf } from '@tillora/common/traceability/existencias'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type {
  ConfeccionReprocesado,
  DatosMovimientoPicking,
  PalePicking,
  ReservaEliminar,
} from '@tillora/common/traceability/picking'

/** The ERP gets this name, whatever the user's language. */
export const NUEVO_PALE = 'Nuevo Palé'

/** A movement while it is being prepared. */
export interface Draft {
  Base: PalePicking | null
  Mercancia: PalePicking[]
  InfoNuevoPale: DatosMovimientoPicking['InfoNuevoPale']
}

/** Prepared, and not yet accepted by the ERP. */
export interface PendingMovement extends DatosMovimientoPicking {
  entry: string
  /** Of its goods for other orders: they go only when it is posted. */
  reservas: ReservaEliminar[]
}

export const totalOf = (mercancia: PalePicking[]) =>
  mercancia.reduce((sum, { CajasTraspasar }) => sum + CajasTraspasar, 0)

/** "47501 (10), 47502 (4) → 47511" */
export function summaryOf({ Mercancia, Base }: DatosMovimientoPicking) {
  const taken = Mercancia.filter(({ CajasTraspasar }) => CajasTraspasar > 0)
  return `${taken.map(pale => `${pale.NumeroSerie} (${pale.CajasTraspasar})`).join(', ')} → ${Base.NumeroSerie}`
}

export const checkedCajasOf = (pale: UnidadContenedora) =>
  pale.ArticulosElaborados?.filter(caja => caja.checked) ?? []

function withWorkingFields(pale: UnidadContenedora): PalePicking {
  return {
    ...pale,
    InfoProducto: existenciasOf(pale, 'Producto')[0]?.Articulo ?? null,
    InfoEnvase: existenciasOf(pale, 'Envase')[0]?.Articulo ?? null,
    CajasDisponibles: cantidadOf(pale, 'Envase'),
    CajasTraspasar: 0,
  }
}

/** A pallet taken as one, all its boxes proposed. "(+)" tells that it holds more than its first product line. */
export function asWholePale(read: UnidadContenedora): PalePicking {
  const pale = withWorkingFields(read)
  if (pale.InfoEnvase && existenciasOf(pale, 'Producto').length > 1)
    pale.InfoEnvase = { ...pale.InfoEnvase, Nombre: `${pale.InfoEnvase.Nombre} (+)` }
  return { ...pale, CajasTraspasar: pale.CajasDisponibles }
}

/** One for each product line, with the container line of its batch. A container line serves once. */
export function asLinesToReprocess(read: UnidadContenedora): PalePicking[] {
  const pale = withWorkingFields(read)
  const productos = existenciasOf(pale, 'Producto')
  if (productos.length <= 1) return [pale]

  const envasesLeft = existenciasOf(pale, 'Envase')
  return productos.map(producto => {
    const at = envasesLeft.findIndex(({ Partida }) => Partida?.Id === producto.Partida?.Id)
    const Existencias = [producto, ...(at < 0 ? [] : envasesLeft.splice(at, 1))]
    return { ...pale, Existencias, CajasDisponibles: cantidadOf({ Existencias }, 'Envase') }
  })
}

/** Names the ticked boxes only while boxes are read. */
export const asTransfer = (
  { Base, Mercancia, InfoNuevoPale }: Draft,
  readsCajas: boolean,
): DatosMovimientoPicking => ({
  TipoMovimiento: TipoMovimientoPicking.TRASPASO,
  Base: { ...(Base ?? { NumeroSerie: NUEVO_PALE, CajasDisponibles: 0 }), CajasTraspasar: totalOf(Mercancia) },
  Mercancia: Mercancia.map(pale => ({
    ...pale,
    ArticulosElaborados: readsCajas ? checkedCajasOf(pale) : [],
  })),
  InfoNuevoPale,
})

/** The destination receives the packages of the new packaging, not the boxes that were taken. */
export const asReprocessing = (
  { Base, Mercancia, InfoNuevoPale }: Draft,
  confeccion: ConfeccionReprocesado,
): DatosMovimientoPicking => ({
  TipoMovimiento: TipoMovimientoPicking.REPROCESADO,
  Base: { ...(Base ?? { NumeroSerie: NUEVO_PALE }), CajasTraspasar: confeccion.EnvasesPorPale ?? 0 },
  Mercancia,
  InfoNuevoPale,
  MercanciaAReprocesar: Mercancia.map(pale => ({
    IdPartida: existenciasOf(pale, 'Producto')[0]?.Partida?.Id,
    IdUnidadLogistica: pale.Id,
    NumeroEnvases: pale.CajasTraspasar,
    LineaPedidoVentaOrigen: pale.LineaPedidoVentaOrigen,
  })),
  ConfeccionReprocesado: { ...confeccion, Pale: Base ? null : confeccion.Pale },
})
