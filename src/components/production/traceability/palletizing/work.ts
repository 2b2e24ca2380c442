import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import { envasadoDePedido } from '@tillora/common/traceability/envasadoDePedido'
import { TipoFinPaletPuntoPaletizado as TipoFin } from '@tillora/common/traceability/enumeradosTA'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PaleConfeccionado, PaleSinPedidoPlanificado } from '@tillora/common/traceability/paletizado'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'

export type Pedido = PedidoPlanificadoParaPaletizado

/** What a point has to make, and what it is making. */
export interface Work {
  /** By priority. */
  pedidos: Pedido[]
  /** The pallet in progress, when it belongs to no order. */
  withoutPedido: { envasado: TipoEnvasadoElementoProduccion; reopened: boolean } | null
  /** What the latest pallets call the one in progress. Undefined when the ERP has not told. */
  entry?: PaleConfeccionado
}

/** The subject of an operation, which keeps it whatever the screen shows meanwhile. */
export interface PaleEnCurso {
  /** The pallet among the latest ones, which have its number. Undefined when the ERP has not told. */
  entry?: PaleConfeccionado
  linea: LineaProduccion
  punto: PuntoPaletizado
  pedido: Pedido | null
  envasado: TipoEnvasadoElementoProduccion
  reopened: boolean
}

/** For the operator. */
export const nameOf = ({ entry, punto }: PaleEnCurso) => entry?.NumeroSerie ?? `(${punto.Nombre})`

export interface CajaCount {
  assigned: number
  total: number
}

const EN_CURSO = 1

export const isInProgress = ({ TipoEstado }: Pedido) => TipoEstado === EN_CURSO

export const keyOf = (pedido: Pedido) =>
  `${pedido.IdPedidoVenta}-${pedido.IdLineaPedidoVenta}-${pedido.IdPartesProduccionPrevistoSalidaPuntoPaletizado}`

/** What the point packs for it. */
export const envasadoOf = (pedido: Pedido) =>
  pedido.TipoEnvasadoElementoProduccion ?? envasadoDePedido(pedido)

/** "A/2184-1" */
export const textOf = ({ Pedido, Orden }: Pedido) => `${Pedido}-${Orden}`

export const envasesPerPaleText = (envases: number) =>
  `${formatNumber(envases)} ${t('production.palletizing.indicators.packagesPallet')}`

export const readsCajaByCaja = ({ UtilizarUIC, TipoFinPalet }: PuntoPaletizado) =>
  UtilizarUIC && TipoFinPalet === TipoFin.ManualLecturaBultoABulto

/** Boxes are read into its pallets, with their worker labels or without. */
export const takesCajas = (punto: PuntoPaletizado) =>
  punto.PermiteRegistroProductividadTrabajadores || readsCajaByCaja(punto)

export const endsWithLastCaja = ({ UtilizarUIC, TipoFinPalet }: PuntoPaletizado) =>
  UtilizarUIC &&
  (TipoFinPalet === TipoFin.ManualLecturaUltimoBulto ||
    TipoFinPalet === TipoFin.ManualLecturaUltimoBultoReservado)

/**
 * The work of a pallet that the ERP reports as one without order. A reopened one may name the order that it came from: it
 * comes with the containers that it still has, but aims at the order's full pallet, unless its count `isEdited`.
 */
export function workOf(activo: PaleSinPedidoPlanificado | null, isEdited = false): Work {
  if (!activo) return { pedidos: [], withoutPedido: null }
  const reopened = !!activo.PuntoPaletizadoRegistro?.ArticuloNumeroSerieOrigen
  const origen = reopened && activo.InformacionPedidoOrigen
  if (!origen) {
    const envasado = activo.TipoEnvasadoElementoProduccion
    return { pedidos: [], withoutPedido: envasado ? { envasado, reopened } : null }
  }
  const envasado = envasadoOf(origen)
  const EnvasesPorPale = isEdited ? envasado.EnvasesPorPale : origen.CantidadEnvasesPorPalet
  const retrabajo = {
    ...origen,
    TipoEstado: EN_CURSO,
    PaleReabierto: true,
    TipoEnvasadoElementoProduccion: { ...envasado, EnvasesPorPale },
  }
  return { pedidos: [retrabajo], withoutPedido: null }
}
