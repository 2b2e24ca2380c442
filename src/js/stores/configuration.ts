import { defineStore } from 'pinia'
import { useAppConfigStore } from './appConfig'
import type { useTraceabilityStore } from './traceability'

type Traceability = ReturnType<typeof useTraceabilityStore>['$state']

const PARTS = [
  'customizations',
  'parameters',
  'usuarioLineasProduccion',
  'lineasDeProduccion',
  'lineasDeProduccionDelUsuarioDefinidaEnERP',
  'cantidadesNormalizadasPorEnvaseYProducto',
  'articulosDeTipoEnvase',
  'ubicacionesAlmacen',
] as const satisfies (keyof Traceability | 'customizations' | 'parameters')[]

export type ConfigurationPart = (typeof PARTS)[number]

/** What every sign-in loads behind the home page. */
export const useConfigurationStore = defineStore('configuration', {
  state: () => ({
    /** What has not come since. An earlier version, whose user is still signed in, has kept no list. */
    missing: (useAppConfigStore().loginNeeded ? [...PARTS] : []) as ConfigurationPart[],
  }),
  actions: {
    expectAll() {
      this.missing = [...PARTS]
    },
  },
  persist: true,
})
