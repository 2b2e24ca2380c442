/*
 * Lists the selectable languages and the default one.
 */
import { deepFreeze } from './objects'

export interface Language {
  readonly Name: string
  readonly Code: string
}

export const DEFAULT_LANGUAGE: Language = Object.freeze({ Name: 'Español', Code: 'es-ES' })

/**
 * Its first entry is the `DEFAULT_LANGUAGE` object itself, not a copy.
 */
export const LANGUAGES: readonly Language[] = deepFreeze([
  DEFAULT_LANGUAGE,
  { Name: 'Français', Code: 'fr-FR' },
  { Name: 'English', Code: 'en-GB' },
])
