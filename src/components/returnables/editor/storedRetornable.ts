/*
 * Deletes a stored movement and prints a movement or an order, both working on the record that the
 * editor holds. Deletion is one operation of ordered steps: the user confirms, the stored record
 * is compared with the one shown, and then the delete call is written. The page is left only after
 * that has succeeded. Printing picks the service call and the texts by whether the record is an
 * order.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { Retornable } from '@tillora/common/sales/retornables'
import { reasonOf } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callDeleteReturnableMovement,
  callPrintReturnableItemMovement,
} from '@/js/services/returnables/movements'
import { callPrintReturnableItemOrder } from '@/js/services/returnables/orders'
import { cantidadOf, lineasOf } from './lineasRetornables'
import type { HeldRetornable } from './useRetornable'

/** What the user goes by who deletes a movement. */
const contentOf = (record: Retornable) => ({
  [t('returnables.tabs.lines')]: lineasOf(record)
    .map(linea => `${linea.Articulo?.Nombre} (${cantidadOf(linea)})`)
    .sort()
    .join(', '),
})

export async function deleteMovement({ erp, record, fromErp, fetchStored, goBack }: HeldRetornable) {
  const id = record.value?.Id
  // Taken before the question is asked, so the later comparison is with what the user saw when
  // deciding. Without it that comparison is skipped.
  const shown = fromErp.value
  if (!id) return
  const askToDelete = () =>
    confirm({
      title: t('production.informativeMessages.confirm').toUpperCase(),
      text: t('returnables.delete.question'),
      danger: true,
      onSheet: true,
    })
  const tellRefused = ({ Mensaje }: Respuesta) =>
    BkNotification.Failure([t('returnables.delete.refused'), Mensaje].filter(Boolean).join('. '))

  const isDeleted = await erp.operation(
    async steps => {
      // Returning early leaves isDeleted without a value, so there is neither a toast nor a way
      // back.
      if (!(await steps.ask(askToDelete))) return
      const read = () => steps.read(fetchStored)
      // contentOf sorts the lines by their text, so a mere change of order is no difference.
      if (shown && !(await steps.onNow({ read, shown, judgedBy: contentOf }))) return
      return steps.write(() => callDeleteReturnableMovement(id), {
        onRefused: tellRefused,
        // Tells from a fresh read whether the movement is gone. A record found means false, and
        // null means true if the movement had been shown from the ERP; every other outcome is
        // undefined, which leaves the question open.
        async look() {
          const now = await steps.read(fetchStored, { background: true })
          if (now) return false
          // Under which day the ERP lists what was made on this page is not known.
          return (now === null && !!shown) || undefined
        },
      })
    },
    { what: `${t('returnables.options.delete')} ${id}` },
  )
  if (!isDeleted) return
  BkNotification.Toast(t('returnables.delete.done'))
  await goBack()
}

export async function handlePrint({ erp, record, isOrder }: HeldRetornable) {
  // A record that is missing or has Id 0 has nothing stored to print.
  const id = record.value?.Id
  if (!id) return
  const refused = t(isOrder ? 'returnables.print.orderRefused' : 'returnables.print.movementRefused')
  await erp.print(() => (isOrder ? callPrintReturnableItemOrder : callPrintReturnableItemMovement)(id), {
    what: [t('common.print'), t(isOrder ? 'returnables.order' : 'returnables.movement'), id].join(' '),
    preloader: t('returnables.print.printing'),
    isPlain: true,
    onRefused: refusal => BkNotification.Failure([refused, reasonOf(refusal)].join('. ')),
    tellFailure: () => BkNotification.Failure(t('returnables.print.failed')),
  })
}
