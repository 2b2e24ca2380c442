/*
 * Bundles the French JSON files into one record by path.
 */
import type { Messages } from './catalogue'

export default import.meta.glob<Messages>('/src/static/locales/fr-FR/*.json', {
  eager: true,
  import: 'default',
})
