import type { PuestoTrabajo, WorkPartDetails, WorkPartItem } from '@tillora/common/reparaciones'
import type { Trabajador } from '@tillora/common/sujetos'
import { defineStore } from 'pinia'

/** What the repair screens hand to one another. Nothing of it survives a restart. */
export const useRepairPartsStore = defineStore('repairParts', {
  state: () => ({
    worker: null as Trabajador | null,
    workPositions: null as PuestoTrabajo[] | null,
    workParts: null as WorkPartItem[] | null,
    isLoadingWorkParts: false,
    selectedDate: null as { Init: Date; End: Date } | null,
    currentTab: 0,
    workPartDetails: null as WorkPartDetails | null,
  }),
  persist: { pick: [] },
})
