import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import type { ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'

/** Null when the point has none, which the ERP may say by a refusal; undefined when it has not told. */
export async function readPaleEnCurso(
  { readAction }: Pick<ErpSteps, 'readAction'>,
  idPuntoPaletizado: number,
  options?: Parameters<ErpSteps['readAction']>[1],
) {
  const pales = await readAction(
    () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(idPuntoPaletizado, 0),
    { mayBeNone: true, ...options },
  )
  return pales === undefined ? undefined : (pales?.PalesEnCurso?.[0] ?? null)
}

/**
 * Whether the point's pallet in progress is still the one on show, right before a write that names only the point:
 * another tablet may have finished it and begun the next. One that nothing has named passes only where the ERP names none
 * now.
 */
export async function isStillEnCurso(
  steps: ErpSteps,
  idPuntoPaletizado: number,
  shown: PaleConfeccionado | undefined,
  options?: Parameters<ErpSteps['readAction']>[1],
) {
  /** The number is only for the text: it may come late, or be spelt otherwise. */
  function judgedBy({ pale }: { pale?: PaleConfeccionado | null }) {
    const named = pale?.Id_NumeroSerie === shown?.Id_NumeroSerie ? shown : pale
    return {
      [t('production.lastGeneratedPallets.labels.inProgress')]: named?.NumeroSerie || named?.Id_NumeroSerie,
    }
  }
  const now = await steps.onNow({
    async read() {
      const pale = await readPaleEnCurso(steps, idPuntoPaletizado, options)
      return pale === undefined ? undefined : { pale }
    },
    shown: { pale: shown },
    judgedBy,
  })
  return !!now
}
