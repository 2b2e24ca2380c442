import type { Venta } from '@tillora/common/entorno'
import { TipoBloqueoEntidad, TipoVentaBloqueo } from '@tillora/common/enums'
import type { ClienteSubasta } from '@tillora/common/sales/subasta'
import { decidingBloqueo } from '@/js/utils/bloqueos'

export const isVentaUsable = (venta?: Venta | null) =>
  venta?.Bloqueo === TipoVentaBloqueo.SinBloquear || venta?.Bloqueo === TipoVentaBloqueo.BloqueoEntradas

const FOR_PROCESS = [
  { tipo: TipoBloqueoEntidad.Bloqueo, nameKey: 'common.blockedProcess', refuses: true },
  { tipo: TipoBloqueoEntidad.Aviso, nameKey: 'common.warningProcess', refuses: false },
]

export type Blockable = Pick<ClienteSubasta, 'Bloqueos' | 'BloqueosPorProceso'>

/** What stands against an article or a customer. Even a general warning outranks a block for the process. */
export const bloqueoOf = (item: Blockable) =>
  decidingBloqueo(item) ?? decidingBloqueo({ Bloqueos: item.BloqueosPorProceso }, FOR_PROCESS)
