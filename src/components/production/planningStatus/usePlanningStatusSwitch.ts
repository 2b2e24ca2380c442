import { usePage } from '@/js/common/pageStack'
import { orientation } from '@/js/device/orientation'

/** The planned and the completed orders take each other's place. */
export function usePlanningStatusSwitch() {
  const { stack } = usePage()

  async function switchTo(path: string) {
    await stack.replace(path)
    orientation.lock('landscape')
  }

  return {
    showPlanned: () =>
      switchTo('/production/roductionLines/productionLinesManagement/FrmProductionPlanningStatus'),
    showCompleted: () =>
      switchTo('/production/productionLines/productionLinesManagement/FrmProductionPlanningStatusComplete'),
  }
}
