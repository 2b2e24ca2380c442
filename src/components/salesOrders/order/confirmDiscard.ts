/*
 * Asks before the order in hand is left, and tells the question whether a save of it is still
 * unanswered. New orders share one subject, as their id is 0, so the work key picks out this
 * order's own saves.
 */
import { confirmLeaving } from '@/composables/confirmLeaving'
import { unansweredWrites } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { subjectOf } from './pedido'

/** Whether the user leaves the order in hand without what is not saved. */
export function confirmDiscard() {
  const { actualOrder, workKey } = useAppOrdersStore()
  const saves = unansweredWrites('pedidoVenta', subjectOf(actualOrder?.Id ?? 0))
  return confirmLeaving(
    saves.some(({ entries }) => entries?.includes(`${workKey}`)),
    {
      title: t('commercialization.info.changesNotSavedBack.title'),
      text: t('commercialization.info.changesNotSavedBack.text'),
      onSheet: true,
    },
  )
}
