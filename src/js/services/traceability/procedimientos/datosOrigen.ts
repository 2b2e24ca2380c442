/*
 * Traces which dumped pallets a product came from, with three stored procedures that share one row
 * type and one JSON result. They differ in what they start from, so the common helper takes just
 * the procedure and its parameters.
 */
import { parametrosSP } from '@tillora/common/respuesta'
import type { VolcadosPorArticuloNumeroSerie } from '@tillora/common/traceability/pale'
import { callExecuteSPERP } from '@/js/services/procedures'

/**
 * The record admits text and numbers only; a date, a boolean or `undefined` must be converted or
 * dropped by the caller.
 */
const fetchOrigenPales = (procedure: string, parametros: Record<string, string | number>) =>
  callExecuteSPERP<VolcadosPorArticuloNumeroSerie>(
    procedure,
    parametrosSP(parametros),
    'Trazabilidad.VolcadosPorArticuloNumeroSerieJSON',
  )

export const callNumeroSerieOrigenXArticuloElaborado = (
  IdArticuloNumeroSerie: number,
  IdPuntoPalet: number,
) =>
  fetchOrigenPales('APPTRAZABILIDAD_NumeroSerieOrigenXArticuloElaborado', {
    IdArticuloNumeroSerie,
    IdPuntoPalet,
  })

/**
 * Identifies the pallet by its serial number as text, not by its id.
 */
export const callExistenciasXPaleParaJSON = (numeroSerie: string, idArticuloConfeccionado: number) =>
  fetchOrigenPales('APPTRAZABILIDAD_ExistenciasXPaleParaJSON', { numeroSerie, idArticuloConfeccionado })

/**
 * Looks back 30 days when the last argument is omitted or `undefined`; an explicit 0 is sent as 0.
 */
export const callVolcadosXPuntoPaletXArtConfSegunTiposFamilia = (
  idArticuloConfeccionado: number,
  idPuntoPaletizado: number,
  numeroDiasConsulta = 30,
) =>
  fetchOrigenPales('APPTRAZABILIDAD_VolcadosXPuntoPaletXArtConfSegunTiposFamilia', {
    idArticuloConfeccionado,
    idPuntoPaletizado,
    numeroDiasConsulta,
  })
