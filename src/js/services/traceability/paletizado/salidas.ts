/*
 * Reads the outputs of a line, writes their status and reads the quantities produced per point.
 * These replies are typed as bare arrays instead of a single `Respuesta`, which is why each
 * request goes through `asList`. As `accion` selects one field, changing both fields takes two
 * calls.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type {
  CantidadProducidaEnPunto,
  SalidaDeLinea,
  SalidaProduccion,
} from '@tillora/common/traceability/salida'
import { asList } from '@/js/services/api'
import { paletizado, type Ids } from '../resources'

export const callProductionOutletsXLine = (idLineaProduccion: number) =>
  asList(paletizado.get<SalidaDeLinea[]>('/ObtenerSalidasProduccionXLineaProduccion', { idLineaProduccion }))

/** `accion` 0 writes each output's `EnProduccion`, 1 its `PuntoPaletizadoRelacionado`. */
export const callUpdateProductionStatusXProductionOutputs = (
  outputsList: SalidaProduccion[],
  accion: number,
) => asList(paletizado.post<Respuesta[]>('/ActualizarSalidaProduccion', { accion }, outputsList))

/**
 * Accepts several points at once, for instance "3,8".
 */
export const callGetPlanningQuantitiesProducedXPalletizingPoints = (idsPuntosPaletizado: Ids) =>
  asList(
    paletizado.get<CantidadProducidaEnPunto[]>(
      '/ObtenerCantidadesProducidasPlanificacionesXPuntosPaletizado',
      { idsPuntosPaletizado },
    ),
  )
