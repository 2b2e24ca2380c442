/*
 * Reads pallet totals for a line and point, and the order lines that leave between two days,
 * through stored procedures.
 */
import { parametrosSP } from '@tillora/common/respuesta'
import type { LineaPedidoParaProduccion, PalesDeParte } from '@tillora/common/traceability/planificacion'
import { callExecuteSPERP } from '@/js/services/procedures'

/**
 * Shared by two procedures whose rows are typed differently: the same result name does not mean
 * the same shape, so keep both type arguments.
 */
const PEDIDO = 'Trazabilidad.PedidoPlanificadoParaPaletizadoJSON'

/**
 * Needs line and point together; both are numbers, so mind their order.
 */
export const callPalesTotalesYFabricados = (idLineaProduccion: number, idPuntoPaletizado: number) =>
  callExecuteSPERP<PalesDeParte>(
    'APPTRAZABILIDAD_PalesTotalesYFabricadosPedidosPlanificadosYPendientes',
    parametrosSP({ idLineaProduccion, idPuntoPaletizado }),
    PEDIDO,
  )

/** The days are year/month/day, without leading zeros. */
export const callLineasPedidoVentaParaParteYOrdenProduccion = (
  fechaSalidaDesde: string,
  fechaSalidaHasta: string,
) =>
  callExecuteSPERP<LineaPedidoParaProduccion>(
    'APPTILLORA_LineasPedidoVentaParaParteYOrdenProduccion',
    parametrosSP({ fechaSalidaDesde, fechaSalidaHasta }),
    PEDIDO,
  )
