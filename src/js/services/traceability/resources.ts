import { ApiModule, resource } from '@/js/services/api'

// Paths and keys are spelt as the ERP expects them, slips included, and most of its writes are GETs.

export const trazabilidad = resource(ApiModule.Traceability)
export const paletizado = resource(`${ApiModule.Traceability}/Paletizado`)
export const volcado = resource(`${ApiModule.Traceability}/Volcado`)
export const gestionPedidos = resource(`${ApiModule.Production}/GestionPedidos`)

/** One id, or several joined by commas. */
export type Ids = string | number
