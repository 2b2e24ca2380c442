/*
 * Lists the batches of a palletizing point, takes batches in or out of use in the dump queue and
 * ends those active on a line. Reads are keyed by palletizing point, the out-of-use call by dump
 * point and the ending by production line, so the ids are not interchangeable although they are
 * all numbers.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { PartidaVolcadaSegunConsumo } from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { paletizado } from '../resources'

export const callObtenerPartidasActivasParaPrecalibradoPorPuntoDePaletizado = (idPuntoPaletizado: number) =>
  paletizado.get<Respuesta>('/PartidasActivasParaPrecalibradoPorPuntoDePaletizado', { idPuntoPaletizado })

/**
 * The day may be a `Date` or text; it is handed over unconverted.
 */
export const callConsultaPartidasVolcadasSegunConsumo = (
  idPuntoPaletizado: number,
  fechaHoraJornada: Date | string,
) =>
  paletizado.get<Respuesta<PartidaVolcadaSegunConsumo[]>>('/ConsultaPartidasVolcadasSegunConsumo', {
    idPuntoPaletizado,
    fechaHoraJornada,
  })

/** Without order lines it acts on the batch as a whole. */
export const callGestionarFueraUsoColaVolcado = (
  idPuntoVolcado: number,
  idPartida: number,
  fueraUso: boolean,
  listaLineasPedidoVenta: LineaPedidoVenta[],
) =>
  paletizado.post<Respuesta>(
    '/GestionarFueraUsoColaVolcado',
    { idPuntoVolcado, idPartida, fueraUso },
    listaLineasPedidoVenta,
  )

/**
 * Sends the line alone, so the caller cannot choose which batches end.
 */
export const callFinalizarPartidasActivasEnLaLineaDeProduccion = (idLineaProduccion: number) =>
  paletizado.get<Respuesta>('/FinalizarPartidasActivasEnLaLineaDeProduccion', { idLineaProduccion })
