/*
 * Holds the fixed table of the side bar's items and hands it out with the settings that show or
 * hide some of them. The table mixes two sorts: items tied to an ERP process, with a setting name,
 * a process id and a route, and the bottom buttons, which have none of these. Having a
 * `settingName` is what puts an item among the configurable ones. Its visibility, though, is
 * looked up in `sideNavbarRefs` by the item's key, so a new configurable item needs an entry in
 * both the table and the refs.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { useSettingRef } from '@tillora/settings'

const { Processes, Submodules } = ModuleProcessMappings.ProductionControl

export interface SideNavbarItem {
  /**
   * Ties the item to the rest: the stored order lists it, `sideNavbarRefs` is indexed by it, and
   * the paging picks `next`, `more` and `back` by it. After a renaming, orders already stored
   * would still hold the old key and no longer match.
   */
  key: string
  /** Message key of its name. */
  title: string
  /** Message key of the word below its icon, where the name is too long for that. */
  label?: string
  /** Only on the items that the user can hide and reorder. */
  settingName?: string
  /**
   * Compared with the ids of the processes that the user has. An item without one needs
   * `skipAccesibilityCheck` to count as accessible.
   */
  processId?: number
  /**
   * Absent on `next`, `more` and `back`, so code that follows it must allow for that.
   */
  route?: string
  /**
   * Not every item has one: `manageProductionOutputs` does without.
   */
  icon?: string
  position: 'top' | 'bottom'
  /**
   * Lets an item through whatever processes the user has; the bottom buttons rely on it.
   */
  skipAccesibilityCheck?: boolean
}

/**
 * The bottom buttons come out in the order of this array, because the paging filters it directly.
 * The top items follow the stored order instead, so moving them here does not move them in the
 * bar.
 */
export const items: SideNavbarItem[] = [
  {
    key: 'palletizing',
    title: 'sideNavbar.options.palletizing',
    label: 'sideNavbar.labels.palletizing',
    settingName: 'showPalletizing',
    processId: Submodules.Palletized.Processes.Palletized.Id,
    route: '/production/traceability/palletizing/FrmPalletizingHome',
    icon: 'pallet-fill',
    position: 'top',
  },
  {
    key: 'multiplePalletizing',
    title: 'sideNavbar.options.multiplePalletizing',
    label: 'sideNavbar.labels.multiplePalletizing',
    settingName: 'showMultiplePalletizing',
    processId: Submodules.Palletized.Processes.MultiplePalletized.Id,
    route: '/production/traceability/palletizing/FrmMultipointPalletizing',
    icon: 'layers-fill',
    position: 'top',
  },
  {
    key: 'manageProductionLines',
    title: 'sideNavbar.options.manageProductionLines',
    label: 'sideNavbar.labels.manageProductionLines',
    settingName: 'showManageProductionLines',
    processId: Processes.ManageProductionLines.Id,
    route: '/production/traceability/manageProductionLines/FrmManageProductionLines',
    icon: 'factory',
    position: 'top',
  },
  {
    key: 'productionOrdersStatus',
    title: 'sideNavbar.options.productionOrdersStatus',
    label: 'sideNavbar.labels.productionOrdersStatus',
    settingName: 'showProductionOrdersStatus',
    processId: Processes.ProductionPlanningStatus.Id,
    // Misspelt, as the ERP's menu holds it.
    route: '/production/roductionLines/productionLinesManagement/FrmProductionPlanningStatus',
    icon: 'monitoring',
    position: 'top',
  },
  {
    key: 'manageProductionOutputs',
    title: 'sideNavbar.options.manageProductionOutputs',
    label: 'sideNavbar.labels.manageProductionOutputs',
    settingName: 'showManageProductionOutputs',
    processId: Processes.ManageProductionOutputs.Id,
    route: '/production/traceability/manageProductionOutputs/FrmManageProductionOutputs',
    position: 'top',
  },
  {
    key: 'next',
    title: 'common.next',
    icon: 'keyboard_arrow_down',
    position: 'bottom',
    skipAccesibilityCheck: true,
  },
  { key: 'more', title: 'common.more', icon: 'tune', position: 'bottom', skipAccesibilityCheck: true },
  {
    key: 'back',
    title: 'sideNavbar.options.back',
    icon: 'logout',
    position: 'bottom',
    skipAccesibilityCheck: true,
  },
]

/** What the quick-access bar of the production pages is made of. */
export const useSideNavbar = () => ({
  items,
  configurableItems: items.filter(({ settingName }) => settingName),
  sideNavbarRefs: {
    palletizing: useSettingRef('BarraNavegacionLateral.MostrarPaletizado'),
    multiplePalletizing: useSettingRef('BarraNavegacionLateral.MostrarPaletizadoMultiple'),
    manageProductionLines: useSettingRef('BarraNavegacionLateral.MostrarGestionarLineasProduccion'),
    productionOrdersStatus: useSettingRef('BarraNavegacionLateral.MostrarEstadoPedidosProduccion'),
    manageProductionOutputs: useSettingRef('BarraNavegacionLateral.MostrarGestionarSalidasProduccion'),
  },
})
