import type { Messages } from '@/js/common/catalogue'

export default import.meta.glob<Messages>('/src/static/locales/fr-FR/*.json', {
  eager: true,
  import: 'default',
})
