import type { Venta } from '@tillora/common/entorno'
import { TipoBloqueo, TipoBloqueoEntidad, TipoVentaBloqueo } from '@tillora/common/enums'
import type { ClienteSubasta } from '@tillora/common/sales/subasta'

export const isVentaUsable = (venta?: Venta | null) =>
  venta?.Bloqueo === TipoVentaBloqueo.SinBloquear || venta?.Bloqueo === TipoVentaBloqueo.BloqueoEntradas

/** The first kind that is present decides. */
const KINDS = [
  { list: 'Bloqueos', tipo: TipoBloqueo.FueraDeUso, isBlocked: true, title: 'common.outOfUse' },
  { list: 'Bloqueos', tipo: TipoBloqueo.Bloqueo, isBlocked: true, title: 'common.block' },
  { list: 'Bloqueos', tipo: TipoBloqueo.Aviso, isBlocked: false, title: 'common.warning' },
  {
    list: 'BloqueosPorProceso',
    tipo: TipoBloqueoEntidad.Bloqueo,
    isBlocked: true,
    title: 'common.blockedProcess',
  },
  {
    list: 'BloqueosPorProceso',
    tipo: TipoBloqueoEntidad.Aviso,
    isBlocked: false,
    title: 'common.warningProcess',
  },
] as const

export type Blockable = Pick<ClienteSubasta, 'Bloqueos' | 'BloqueosPorProceso'>

/** What stands against an article or a customer; `title` is a message key. */
export function bloqueoOf(item: Blockable | null) {
  for (const { list, tipo, isBlocked, title } of KINDS) {
    const found = item?.[list]?.findLast(bloqueo => bloqueo.TipoBloqueo === tipo)
    if (found) return { isBlocked, title, motivo: found.Motivo ?? '' }
  }
}
