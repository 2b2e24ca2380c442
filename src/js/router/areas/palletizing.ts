/*
 * Holds the routes around palletizing, in two kinds. Pages opened directly carry a form entry
 * under the Palletized submodule. Those made by popupForm share PopupFormPage as their page and
 * hand it the real component's loader in props.form. They have no form key of their own, so the
 * catalogue test in routes.test.ts does not count them as menu pages.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'
import { popupForm } from '../popupForm'

/**
 * Palletized sits under ProductionControl.Submodules, so the forms below carry the submodule
 * itself as their module, not ProductionControl.
 */
const { Palletized } = ModuleProcessMappings.ProductionControl.Submodules

export default [
  {
    path: '/production/traceability/palletizing/FrmPalletizingHome',
    page: () => import('@/pages/production/traceability/palletizing/FrmPalletizingHome.vue'),
    loadAhead: true,
    form: { module: Palletized, ...Palletized.Processes.Palletized },
  },
  {
    path: '/production/traceability/palletizing/FrmMultipointPalletizing',
    page: () => import('@/pages/production/traceability/palletizing/FrmMultipointPalletizing.vue'),
    loadAhead: true,
    form: { module: Palletized, ...Palletized.Processes.MultiplePalletized },
  },
  popupForm(
    '/production/traceability/palletizing/FrmEditionSelectionPreparationCalibration',
    () =>
      import('@/components/production/traceability/palletizing/multipoint/popups/FrmEditionSelectionPreparationCalibration.vue'),
  ),
  popupForm(
    '/production/traceability/palletizing/FrmFamilyPreparationTemplatesModels',
    () =>
      import('@/components/production/traceability/palletizing/multipoint/popups/FrmFamilyPreparationTemplatesModels.vue'),
  ),
  {
    path: '/production/traceability/palletizing/FrmWeighingSystem',
    // The name is a literal here, not a spread Processes entry, so the form holds nothing but
    // module and Name.
    page: () => import('@/pages/production/traceability/palletizing/FrmWeighingSystem.vue'),
    form: { module: Palletized, Name: 'Pesaje de palés' },
  },
  popupForm(
    '/production/traceability/palletizing/FrmLineItemEditing',
    () => import('@/components/common/packaging/FrmLineItemEditing.vue'),
  ),
  popupForm(
    '/production/traceability/palletizing/FrmNewPalletWithoutPlannedOrder',
    () => import('@/components/production/traceability/packaging/FrmNewPalletWithoutPlannedOrder.vue'),
  ),
  popupForm(
    '/production/traceability/palletizing/FrmPlannedOrdersPalletizingPoint',
    () => import('@/components/common/lineOrders/FrmPlannedOrdersPalletizingPoint.vue'),
  ),
] satisfies PageRoute[]
