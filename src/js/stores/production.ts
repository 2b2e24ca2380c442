/*
 * Keeps the selected access device and the last box count across restarts, both null at first. The
 * count is a pair whose order matters: pending groups, then assigned ones.
 */
import type { GrupoEnvase, GrupoPale } from '@tillora/common/production/cajasDeLinea'
import type { DispositivoAcceso } from '@tillora/common/production/presencia'
import { defineStore } from 'pinia'

export const useProductionStore = defineStore('production', {
  state: () => ({
    selectedAccessDevice: null as DispositivoAcceso | null,
    /** The last count of boxes per worker. */
    boxCountList: null as [pendientes: GrupoEnvase[], asignadas: GrupoPale[]] | null,
  }),
  persist: true,
})
