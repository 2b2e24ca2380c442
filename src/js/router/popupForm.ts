import type { PageRoute } from '@/js/common/pageStack'

/** The route of a form that the app itself only opens as a popup. */
export const popupForm = (path: string, form: PageRoute['page']): PageRoute => ({
  path,
  page: () => import('@/pages/shell/PopupFormPage.vue'),
  props: { form },
})
