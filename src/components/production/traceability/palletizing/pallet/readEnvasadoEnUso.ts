import type { EnvasadoEnUso } from '@/components/common/packaging/envasadoEnUso'
import type { ErpSteps, ReadOptions } from '@/composables/useErpCall'
import { FetchActivePalletsXPalletizingPoint } from '@/js/services/traceability/procedimientos/paletizado'

/** How the point's pallet in progress is packed now, if it has one. */
export async function readEnvasadoEnUso(
  steps: ErpSteps,
  idPunto: number,
  options: ReadOptions,
): Promise<EnvasadoEnUso | undefined> {
  const pales = await steps.read(() => FetchActivePalletsXPalletizingPoint(idPunto), options)
  return (
    pales && {
      envasado: pales[0]?.TipoEnvasadoElementoProduccion ?? null,
      numeroSerie: pales[0]?.PuntoPaletizadoRegistro.ArticuloNumeroSerie.NumeroSerie,
    }
  )
}
