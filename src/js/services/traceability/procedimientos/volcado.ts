/*
 * Reads the batches active at a dump point and ends batches by id. The ids to end come as an array
 * and are joined here, so [12, 15] is sent as "12,15".
 */
import { parametrosSP } from '@tillora/common/respuesta'
import type { Partida } from '@tillora/common/traceability/partida'
import { callExecuteSPERP } from '@/js/services/procedures'

export const callPartidasActivasXPuntoVolcado = (idPuntoVolcado: number) =>
  callExecuteSPERP<Partida>(
    'APPTILLORA_PartidasActivasXPuntoVolcado',
    parametrosSP({ idPuntoVolcado }),
    'PartidaJSON',
  )

/** At every dump point, since none is named. */
export const callFinalizarPartidasActivas = (ids: number[]) =>
  callExecuteSPERP(
    'APPTILLORA_FinalizarPartidasActivas',
    parametrosSP({ idsPartidas: ids.join(',') }),
    'PartidaJSON',
  )
