import type { EnvasadoEnUso } from '@/components/common/packaging/FrmLineItemEditing.vue'
import { readPaleEnCurso } from '@/components/production/traceability/readPaleEnCurso'
import type { ErpSteps, ReadOptions } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { FetchActivePalletsXPalletizingPoint } from '@/js/services/traceability/procedimientos/paletizado'
import type { PaleEnCurso } from '../work'

/**
 * Whether the pallet on show is still the one in progress, right before a write that names only its point: another
 * tablet may have finished it and begun the next. A pallet that nothing on the screen has named is not known to be.
 */
export async function isStillEnCurso(steps: ErpSteps, { punto, entry }: PaleEnCurso, options: ReadOptions) {
  const now = await steps.onNow({
    read: () => readPaleEnCurso(steps, punto.Id, options),
    shown: entry,
    judgedBy: pale => ({ [t('common.pallet')]: pale?.NumeroSerie }),
  })
  return !!now
}

/** How the point's pallet is packed now; null when it has none. */
export async function readEnvasadoEnUso(
  steps: ErpSteps,
  { punto }: PaleEnCurso,
  options: ReadOptions,
): Promise<EnvasadoEnUso | null | undefined> {
  const pales = await steps.read(() => FetchActivePalletsXPalletizingPoint(punto.Id), options)
  if (!pales?.[0]) return pales && null
  const { TipoEnvasadoElementoProduccion: envasado, PuntoPaletizadoRegistro } = pales[0]
  return { envasado, numeroSerie: PuntoPaletizadoRegistro.ArticuloNumeroSerie.NumeroSerie }
}
