import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type {
  PartidaEnPuntoDevolcado,
  PartidaVolcadaSegunConsumo,
} from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { toDate } from '@/js/utils/date'

export const activasPrimero = (filas: PartidaEnPuntoDevolcado[]) =>
  [...filas].sort((a, b) => Number(!a.Activa) - Number(!b.Activa))

export const recientesPrimero = <Fila>(filas: Fila[], fechaDe: (fila: Fila) => string) =>
  [...filas].sort((a, b) => toDate(fechaDe(b)).getTime() - toDate(fechaDe(a)).getTime())

/** "A/10-1" */
export const textoLineaPedido = ({ PedidoVenta, Orden }: LineaPedidoVenta) =>
  `${PedidoVenta.Serie ?? ''}/${PedidoVenta.Numero}-${Orden}`

export function estadoDeUso({ FueraUso, Detalle }: PartidaVolcadaSegunConsumo) {
  if (FueraUso) return 'inactiva'
  return Detalle?.some(linea => linea.FueraUso) ? 'parcial' : 'activa'
}

/** Whole kilos. `saldo` is negative while some remain to be packed. */
export function kilosDePartida(
  { Partida, PesoVolcado, CantidadConfeccionada }: PartidaEnPuntoDevolcado,
  mercancia: MercanciaIncluidaEnPale[],
) {
  const volcados = Math.trunc(PesoVolcado ?? 0)
  const envasados = mercancia
    // The ERP's figure already holds the goods of a reopened pallet.
    .filter(registro => registro.Partida.Id === Partida.Id && !registro.MovimientoDeRetrabajo)
    .reduce(
      (suma, { CantidadKilos }) => suma + Math.trunc(CantidadKilos),
      Math.trunc(CantidadConfeccionada ?? 0),
    )
  return { volcados, envasados, saldo: envasados - volcados }
}
