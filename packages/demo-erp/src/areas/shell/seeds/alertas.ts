/*
 * Makes the pending alerts that a new set of data starts with. Their times are worked out when
 * `createAlertas` is called, from the minutes in the table.
 */
import type { AlertaNotificacion } from '@tillora/common/alertas'
import { hoyHaceMinutos } from '../../../packing/fechas'

/**
 * The ids come from the position, 1 to 4, so an entry put in between renumbers those after it.
 */
const AVISOS: [minutos: number, titulo: string, texto: string][] = [
  [
    6,
    'Pedido modificado',
    'Se ha modificado el pedido de venta A-2184: la línea 1 pasa de 6 a 8 palés de Naranja Lane Late. El cliente mantiene la hora de carga de las 13:30.',
  ],
  [25, 'Nuevo pedido planificado', 'Se ha planificado un pedido urgente en el punto de paletizado P1.'],
  [70, 'Cambio de etiqueta', 'El pedido de venta A-2190 lleva desde hoy la etiqueta de marca del cliente.'],
  [1200, 'Pedido desplanificado', 'Se ha retirado un pedido anulado en el punto de paletizado P3.'],
]

export const createAlertas = () =>
  AVISOS.map(([minutos, Titulo, Texto], index): AlertaNotificacion => ({
    Id: index + 1,
    Situacion: 'Pendiente',
    Alerta: { Titulo, Texto, FechaHora: hoyHaceMinutos(minutos) },
  }))
