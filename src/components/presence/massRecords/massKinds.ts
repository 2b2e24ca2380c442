/*
 * Supplies the translated texts for searching a line, an activity or a group of workers. Each
 * export is a function, so t runs at every call and not once at import.
 */
import type { GrupoTrabajadores } from '@tillora/common/sujetos'
import type { SearchKind } from '@/components/common/search/searchKind'
import { t } from '@/js/i18n'

export const massLineaTexts = () => ({
  placeholder: t('presence.mass.line.placeholder'),
  searching: t('presence.mass.line.searching'),
  cancelled: t('presence.mass.line.cancelled'),
  notFound: t('presence.mass.line.notFound'),
})

export const massActividadTexts = () => ({
  placeholder: t('presence.mass.activity.placeholder'),
  searching: t('presence.mass.activity.searching'),
  cancelled: t('presence.mass.activity.cancelled'),
  notFound: t('presence.mass.activity.notFound'),
})

/**
 * Unlike the two above, a complete SearchKind, with its own title and the fields to show.
 */
export const grupoKind = (): SearchKind<GrupoTrabajadores> => ({
  title: t('presence.mass.group.title'),
  placeholder: t('presence.mass.group.placeholder'),
  searching: t('presence.mass.group.searching'),
  cancelled: t('presence.mass.group.cancelled'),
  notFound: t('presence.mass.group.notFound'),
  shown: ['Descripcion', 'Codigo'],
})
