/*
 * General settings of the app. The casts widen the nulls, so that a string can be assigned later.
 */
import { DEFAULT_LANGUAGE, type Language } from '@tillora/common/languages'
import { defineConfig } from '../defineConfig'

export const app = defineConfig({
  'App.Idioma': { defaultValue: DEFAULT_LANGUAGE as Language | null },
  'App.URLWebService': { defaultValue: null as string | null },
  'App.Logo': { defaultValue: null as string | null },
  'App.PermitirLoginNFC': { defaultValue: true },
})
