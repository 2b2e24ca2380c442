import type { Respuesta } from '@tillora/common/respuesta'
import type { VolcadosPorArticuloNumeroSerie } from '@tillora/common/traceability/pale'
import { paletizado, type Ids } from '../resources'

/** A refusal means that no origin data could be assigned. */
export const callCalcularDatosOrigenPorPedidoFinPale = (idPuntoPaletizado: number, idLineaPedido: number) =>
  paletizado.get<Respuesta>('/CalcularDatosOrigenPorPedidoFinPale', { idPuntoPaletizado, idLineaPedido })

/** A refusal means that the pallet in progress has no origin data. */
export const callDatosOrigenPuntoPaletizadoRegistroActivoTiempos = (idPuntoPaletizado: number) =>
  paletizado.get<Respuesta>('/DatosOrigenPuntoPaletizadoRegistroActivoTiempos', { idPuntoPaletizado })

export const callUpdateOriginDataOfAssignedBoxXSerialNumber = (
  lstVolcadosXANS: VolcadosPorArticuloNumeroSerie[],
  idNumeroSerie: number,
) =>
  paletizado.post<Respuesta>(
    '/UpdateOriginDataOfAssignedBoxXSerialNumber',
    { idNumeroSerie },
    lstVolcadosXANS,
  )

export const callDeleteImportProducts = (idsArticulo: Ids) =>
  paletizado.get<Respuesta<unknown, (number | string)[]>>('/DeleteImportProducts', { idsArticulo })
