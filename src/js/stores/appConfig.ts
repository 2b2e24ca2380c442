import { defineStore } from 'pinia'

export const useAppConfigStore = defineStore('appConfig', {
  state: () => ({ accessTokenERP: null as string | null }),
  getters: { getAccessTokenERP: ({ accessTokenERP }) => accessTokenERP ?? '' },
})
