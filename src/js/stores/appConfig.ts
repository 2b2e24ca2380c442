import type { Entorno, Modulo } from '@tillora/common/entorno'
import type { FormularioPersonalizable } from '@tillora/common/personalizacion'
import { defineStore } from 'pinia'

export interface UserLoginData {
  UserName: string
  /** ISO text once it has been through storage. */
  loginDate: Date | string
}

/** However each has typed the name at sign-in. */
export const isSameUser = (one = '', other = '') => one.trim().toLowerCase() === other.trim().toLowerCase()

const modulesOf = (list: Modulo[] | null) => (Array.isArray(list) ? list : [])

/** Who is signed in, where they work and what they may open. */
export const useAppConfigStore = defineStore('appConfig', {
  state: () => ({
    loginNeeded: true,
    firstStartDateApp: null as Date | string | null,
    accessTokenERP: null as string | null,
    userLoginData: null as UserLoginData | null,
    userEnviroment: null as Entorno | null,
    userAccesivility: [] as Modulo[] | null,
    personalizacionesFormularios: null as FormularioPersonalizable[] | null,
  }),
  getters: {
    getAccessTokenERP: ({ accessTokenERP }) => accessTokenERP ?? '',
    getPersonalizacionesFormularios: ({ personalizacionesFormularios }) => personalizacionesFormularios ?? [],
    availableProcessIds: ({ userAccesivility }) =>
      modulesOf(userAccesivility)
        .flatMap(modulo => [modulo, ...(modulo.SubModulos ?? [])])
        .flatMap(({ Procesos }) => Procesos ?? [])
        .map(({ Id }) => Id),
    availableModuleIds: ({ userAccesivility }) =>
      modulesOf(userAccesivility)
        .filter(({ Procesos, SubModulos }) => Procesos?.length || SubModulos?.length)
        .map(({ Id }) => Id),
  },
  persist: {
    // The token is never written. It is still read, since earlier versions left theirs in the record.
    serializer: {
      serialize: state => JSON.stringify({ ...state, accessTokenERP: undefined }),
      deserialize: JSON.parse,
    },
  },
})
