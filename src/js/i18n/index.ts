import named from 'virtual:texts-and-icons/start'
import { createI18n } from 'vue-i18n'
import { assembleCatalogue, type Messages } from './catalogue'

const FALLBACK = 'es-ES'
const catalogues: Record<string, () => Promise<{ default: Record<string, Messages> }>> = {
  'en-GB': () => import('./en-GB'),
  'es-ES': () => import('./es-ES'),
  'fr-FR': () => import('./fr-FR'),
}

/** French parts these marks from their word, but not over two lines. */
const keepMarksWithTheirWord = <Text>(text: Text) =>
  typeof text === 'string' ? text.replace(/ (?=[?!:;»])|(?<=«) /g, '\u00A0') : text

const createI18nInstance = () =>
  createI18n<[Messages], string, false>({
    legacy: false,
    locale: FALLBACK,
    fallbackLocale: FALLBACK,
    messages: named.texts,
    postTranslation: keepMarksWithTheirWord,
  })

export const i18n = createI18nInstance()

export const { locale } = i18n.global

/** By language and name: a screen asks for the same few texts hundreds of times, and a list for them in each row. */
const plainTexts = new Map<string, string>()

/** Most texts hold no value or link, and need not be compiled. */
function asItStands(name: string) {
  const text: unknown = i18n.global.tm(name)
  return typeof text === 'string' && !/[{@|]/.test(text) ? keepMarksWithTheirWord(text) : undefined
}

/** Reactive, and the same in templates, composables and plain modules. */
export const t = ((name: string, ...values: [Record<string, unknown>]) => {
  if (values.length) return i18n.global.t(name, ...values)
  const key = `${locale.value} ${name}`
  let text = plainTexts.get(key)
  if (text === undefined) plainTexts.set(key, (text = asItStands(name) ?? i18n.global.t(name)))
  return text
}) as typeof i18n.global.t

/** French wants a blank before the colon. */
export const withColon = (name: unknown) => t('common.withColon', { name })

const wholeLanguages = new Set<string>()
let wanted = FALLBACK
/** Until then a language has only the texts that came with the views. */
let needsAllTexts = import.meta.env.DEV

export function addTexts(byLanguage: Record<string, Messages>) {
  plainTexts.clear()
  for (const [code, texts] of Object.entries(byLanguage)) i18n.global.mergeLocaleMessage(code, texts)
}

export async function loadAllTexts() {
  needsAllTexts = true
  const code = wanted in catalogues ? wanted : FALLBACK
  if (wholeLanguages.has(code)) return
  const files = await catalogues[code]!()
  plainTexts.clear()
  if (!wholeLanguages.has(code)) i18n.global.setLocaleMessage(code, assembleCatalogue(files.default))
  wholeLanguages.add(code)
}

/** A language without a catalogue shows the Spanish texts. */
export async function setLanguage(code = FALLBACK) {
  wanted = code
  if (needsAllTexts) await loadAllTexts()
  if (wanted === code) document.documentElement.lang = locale.value = code
}
