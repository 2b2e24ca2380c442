import { getActivePinia } from 'pinia'
import { useAppOrdersStore } from './appOrders'
import { useCommercialisationStore } from './commercialisation'
import { useContractsStore } from './contracts'
import { useExpeditionsStore } from './expeditions'
import { useGisStore } from './gis'
import { useGisEditorStore } from './gisEditor'
import { usePresenceStore } from './presence'
import { useProductionStore } from './production'
import { useProductionPlannerStore } from './productionPlanner'
import { useRepairPartsStore } from './repairParts'
import { useTraceabilityStore } from './traceability'

/** The stores that hold one user's work. They come with this module, so that none can be missing at sign-out. */
export const loadStores = async () => ({
  appOrdersStore: useAppOrdersStore(),
  commercialisationStore: useCommercialisationStore(),
  contractsStore: useContractsStore(),
  expeditionsStore: useExpeditionsStore(),
  gisStore: useGisStore(),
  gisEditorStore: useGisEditorStore(),
  presenceStore: usePresenceStore(),
  productionStore: useProductionStore(),
  productionPlanner: useProductionPlannerStore(),
  repairsStore: useRepairPartsStore(),
  traceabilityStore: useTraceabilityStore(),
})

/** A reset for each store in use, by its id, and `all` for the domain stores. */
export async function useResetStore(): Promise<Record<string, () => void> & { all(): void }> {
  const pinia = getActivePinia()
  if (!pinia) throw new Error('No store registry is active')
  const domainStores = Object.values(await loadStores())
  return {
    ...Object.fromEntries([...pinia._s].map(([id, store]) => [id, () => store.$reset()])),
    all: () => domainStores.forEach(store => store.$reset()),
  }
}
