/*
 * Bundles the Spanish JSON files, which also serve as fallback.
 */
import type { Messages } from './catalogue'

export default import.meta.glob<Messages>('/src/static/locales/es-ES/*.json', {
  eager: true,
  import: 'default',
})
