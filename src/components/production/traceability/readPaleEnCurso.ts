import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import type { ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'

/** Null when the point has none; undefined when the ERP has not told. */
export async function readPaleEnCurso(
  { readAction }: Pick<ErpSteps, 'readAction'>,
  idPuntoPaletizado: number,
  options?: Parameters<ErpSteps['readAction']>[1],
) {
  const pales = await readAction(
    () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(idPuntoPaletizado, 0),
    options,
  )
  return pales === undefined ? undefined : (pales?.PalesEnCurso?.[0] ?? null)
}

/**
 * Whether the point's pallet in progress is still the one on show, right before a write that names only the point:
 * another tablet may have finished it and begun the next. Null for none. One that nothing has named passes only where the
 * ERP has none now.
 */
export async function isStillEnCurso(
  steps: ErpSteps,
  idPuntoPaletizado: number,
  shown: PaleConfeccionado | null | undefined,
  options?: Parameters<ErpSteps['readAction']>[1],
) {
  const now = await steps.onNow({
    async read() {
      const pale = await readPaleEnCurso(steps, idPuntoPaletizado, options)
      return pale === undefined ? undefined : { pale }
    },
    shown: { pale: shown },
    judgedBy: ({ pale }: { pale?: PaleConfeccionado | null }) => ({
      [t('production.lastGeneratedPallets.labels.inProgress')]: pale?.NumeroSerie,
    }),
  })
  return !!now
}
