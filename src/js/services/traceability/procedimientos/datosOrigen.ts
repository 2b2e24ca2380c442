import { parametrosSP } from '@tillora/common/respuesta'
import type { VolcadosPorArticuloNumeroSerie } from '@tillora/common/traceability/pale'
import { callExecuteSPERP } from '@/js/services/procedures'

const palesDeOrigen = (procedimiento: string, parametros: Record<string, string | number>) =>
  callExecuteSPERP<VolcadosPorArticuloNumeroSerie>(
    procedimiento,
    parametrosSP(parametros),
    'Trazabilidad.VolcadosPorArticuloNumeroSerieJSON',
  )

export const callNumeroSerieOrigenXArticuloElaborado = (
  IdArticuloNumeroSerie: number,
  IdPuntoPalet: number,
) =>
  palesDeOrigen('APPTRAZABILIDAD_NumeroSerieOrigenXArticuloElaborado', {
    IdArticuloNumeroSerie,
    IdPuntoPalet,
  })

export const callExistenciasXPaleParaJSON = (numeroSerie: string, idArticuloConfeccionado: number) =>
  palesDeOrigen('APPTRAZABILIDAD_ExistenciasXPaleParaJSON', { numeroSerie, idArticuloConfeccionado })

export const callVolcadosXPuntoPaletXArtConfSegunTiposFamilia = (
  idArticuloConfeccionado: number,
  idPuntoPaletizado: number,
  numeroDiasConsulta = 30,
) =>
  palesDeOrigen('APPTRAZABILIDAD_VolcadosXPuntoPaletXArtConfSegunTiposFamilia', {
    idArticuloConfeccionado,
    idPuntoPaletizado,
    numeroDiasConsulta,
  })
