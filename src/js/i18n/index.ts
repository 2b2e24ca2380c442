import { createI18n } from 'vue-i18n'
import { assembleCatalogue, type Messages } from './catalogue'
import spanish from './es-ES'

const FALLBACK = 'es-ES'
const onDemand: Record<string, () => Promise<{ default: Record<string, Messages> }>> = {
  'en-GB': () => import('./en-GB'),
  'fr-FR': () => import('./fr-FR'),
}

const createI18nInstance = () =>
  createI18n<[Messages], string, false>({
    legacy: false,
    locale: FALLBACK,
    fallbackLocale: FALLBACK,
    messages: { [FALLBACK]: assembleCatalogue(spanish) },
  })

export const i18n = createI18nInstance()

/** Reactive, and the same in templates, composables and plain modules. */
export const { t, locale } = i18n.global

let wanted = FALLBACK

/** A language without a catalogue shows the Spanish texts. */
export async function setLanguage(code = FALLBACK) {
  wanted = code
  const files = await onDemand[code]?.()
  if (files) i18n.global.setLocaleMessage(code, assembleCatalogue(files.default))
  if (wanted === code) document.documentElement.lang = locale.value = code
}
