/*
 * Keeps the line and the activity for new clockings, and lets a choice of one fill in the other
 * when the ERP lists a single match. Choices go through `chooseLinea` and `chooseActividad`, which
 * also drop what no longer fits; writing to the refs directly would skip that. A clocking takes
 * its line from `lineaOfRecord`, which is null for an activity that takes none.
 */
import type { ActividadProduccion } from '@tillora/common/production/presencia'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, shallowRef } from 'vue'
import { actividadKind } from '@/components/common/search/sharedKinds'
import { useErpCall } from '@/composables/useErpCall'
import {
  callProductionActivityListAuthorized,
  callProductionActivityListXLineAuthorized,
  callProductionActivitySearchCode,
} from '@/js/services/production/activities'
import { callLinesListXActivity } from '@/js/services/production/lines'
import { IsProductionActivity } from './marcaje'

/** Lists the activities of the line, if there is one. A typed code finds any. */
export const actividadOfLineaKind = (linea: LineaProduccion | null) => ({
  ...actividadKind(),
  source: {
    list: () =>
      linea ? callProductionActivityListXLineAuthorized(linea.Id) : callProductionActivityListAuthorized(),
    byCode: callProductionActivitySearchCode,
  },
})

/** The line and the activity of new clockings. Where one leaves only one choice for the other, that is made. */
export function useLineaAndActividad() {
  const erp = useErpCall()
  const linea = shallowRef<LineaProduccion | null>(null)
  const actividad = shallowRef<ActividadProduccion | null>(null)
  const takesNoLinea = computed(() => !!actividad.value && !IsProductionActivity(actividad.value))

  // Undefined when the read fails, finds nothing or finds several rows; the other choice then
  // stays as it is, and a failure is not told.
  async function onlyOne<Row>(call: () => Promise<Row[]>, stillWanted: () => boolean) {
    const rows = await erp.read(call, { latest: 'choice', stillWanted, tellFailure: () => {} })
    return rows?.length === 1 ? rows[0] : undefined
  }

  async function chooseLinea(chosen: LineaProduccion | null) {
    linea.value = chosen
    if (!chosen) {
      // A production activity goes with its line; one that takes no line may stay.
      if (IsProductionActivity(actividad.value)) actividad.value = null
      return
    }
    const only = await onlyOne(
      () => callProductionActivityListXLineAuthorized(chosen.Id),
      () => linea.value === chosen,
    )
    // Set directly, not through `chooseActividad`, which would look up the lines in turn.
    if (only) actividad.value = only
  }

  async function chooseActividad(chosen: ActividadProduccion | null) {
    actividad.value = chosen
    if (takesNoLinea.value) linea.value = null
    else if (chosen) {
      const only = await onlyOne(
        () => callLinesListXActivity(chosen.Id),
        () => actividad.value === chosen,
      )
      if (only) linea.value = only
    }
  }

  function clearChoices() {
    linea.value = actividad.value = null
  }

  return {
    linea,
    actividad,
    takesNoLinea,
    lineaOfRecord: computed(() => (takesNoLinea.value ? null : linea.value)),
    chooseLinea,
    chooseActividad,
    clearChoices,
  }
}
