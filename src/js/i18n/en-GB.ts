/*
 * Bundles the British English JSON files eagerly, keyed by path.
 */
import type { Messages } from './catalogue'

export default import.meta.glob<Messages>('/src/static/locales/en-GB/*.json', {
  eager: true,
  import: 'default',
})
