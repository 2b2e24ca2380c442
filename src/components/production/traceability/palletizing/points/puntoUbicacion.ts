import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { UbicacionEnPunto } from '@tillora/common/traceability/multipunto'

export const isAt =
  ({ Id }: PuntoPaletizado) =>
  ({ PuntoPaletizado }: UbicacionEnPunto) =>
    PuntoPaletizado.Id === Id

/** Where its pallets go lives only on the device. The ERP hears it with a finish, unless that is by the last box. */
export function puntoWithUbicacion(punto: PuntoPaletizado, chosen: UbicacionEnPunto[] | null) {
  const entry = chosen?.find(isAt(punto))
  if (!entry) return punto
  const { Ubicacion = punto.UbicacionDefectoPalesProducidos } = entry
  return { ...punto, UbicacionPalesProducidos: Ubicacion }
}
