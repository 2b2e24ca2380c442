import type { Planification } from '@tillora/common/production/planificador'
import { t, withColon } from '@/js/i18n'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { joinNames } from '@/js/utils/joinNames'
import { getPlanificationTitle } from '../plannerFormatters'
import type { PointPlace } from './dragAndDrop'

export const planningText = (planification: Planification) =>
  t('planner.plan.planning', { title: getPlanificationTitle(planification) })

/** The order, how many of its pallets, and the point `to` which they go, such as "A/1523-1 · Palés: 2 · Salida norte". */
export function namePallets(planification: Planification, pallets: number, to?: PointPlace) {
  const points = useProductionPlannerStore().unfilteredLinesPlanifications.flatMap(
    ({ PuntosDePaletizado }) => PuntosDePaletizado ?? [],
  )
  const at = points.find(({ Id }) => Id === to?.palletizingPointId)?.Nombre
  return joinNames(getPlanificationTitle(planification), `${withColon(t('common.pallets'))} ${pallets}`, at)
}
