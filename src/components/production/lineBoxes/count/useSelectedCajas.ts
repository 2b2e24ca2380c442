/*
 * Assigns the ticked boxes to pallets or deletes them, and tells the user the result. Both actions
 * fix their boxes first, then ask and write within one `erp.operation`. Without a reply, as when
 * the user declines, they end there; otherwise the reply is put into words, and the lists are
 * loaded again only if its `Valor` holds.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import { ref } from 'vue'
import { alertConnectionFailed, alertRefusal } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callExecuteAllocationOfTheElementsManufactured,
  callRemoveElaboratedArticle,
} from '@/js/services/production/elaboratedArticles'
import { cajasToAssign } from './cajaGroups'
import { currentUsuario, type useLineaCajas } from './useLineaCajas'

type Lists = Pick<ReturnType<typeof useLineaCajas>, 'erp' | 'noAssignedList' | 'selected' | 'reload'>

/** Only the user's own boxes are sent, and a ticked row may hold others too. */
function tellAssignment(
  { Valor, Mensaje, Tag }: Respuesta<unknown, unknown[]>,
  sent: number,
  others: number,
) {
  const assigned = Tag?.length ?? 0
  // Checked first, so that boxes left out are mentioned even after a success, or when none could
  // be sent. If the ERP refused boxes that were sent, the failures below matter more.
  if (others && (Valor || !sent))
    return BkNotification.Alert(t('production.countBoxes.assign.others', { assigned, others }))
  if (Valor) return assigned === sent && BkNotification.Toast(t('production.countBoxes.assign.all'))
  if (!assigned) return BkNotification.Failure(t('production.countBoxes.assign.none', { sent }), 5000)
  if (assigned < sent)
    return BkNotification.Failure(t('production.countBoxes.assign.some', { assigned, sent }), 5000)
  // Reached when `Valor` is falsy though no fewer boxes came back than were sent: the counts
  // explain nothing, so the ERP's message is preferred.
  BkNotification.Failure(Mensaje || t('production.countBoxes.assign.failed'))
}

function tellDeletion(respuesta: Respuesta<never, { OK: unknown[]; ERROR: unknown[] }>) {
  const { OK, ERROR } = respuesta.Tag ?? {}
  // A failure outranks what was deleted: with 3 in `OK` and 1 in `ERROR`, only the 1 is told. A
  // refusal needs both lists empty or absent, and a reply with `Valor` but no `OK` list counts as
  // a failed connection.
  if (ERROR?.length)
    BkNotification.Failure(t('production.countBoxes.delete.failed', { boxes: ERROR.length }), 3000)
  else if (!respuesta.Valor && !OK?.length) alertRefusal(respuesta)
  else if (OK) BkNotification.Toast(t('production.countBoxes.delete.done', { boxes: OK.length }), 3000)
  else alertConnectionFailed()
}

/** What is done with the ticked boxes: onto their pallets, or deleted. */
export function useSelectedCajas({ erp, noAssignedList, selected, reload }: Lists) {
  const hideAddButton = ref(false)

  async function assignCajas() {
    const idUsuario = currentUsuario()?.Id
    const chosen = selected.value
    if (!chosen.length) return BkNotification.Failure(t('production.countBoxes.noneSelected'))
    // May hold more than was ticked, because the container is ignored: ticking a worker's product
    // in one container also takes the user's own boxes of it in another. `others`, in contrast,
    // counts ticked boxes only.
    const cajas = cajasToAssign(noAssignedList.value, chosen, idUsuario)
    const others = chosen.filter(({ UsuarioCreacion }) => UsuarioCreacion?.Id !== idUsuario).length
    const what = t('production.countBoxes.assign.what', { boxes: cajas.length })
    const title = t('production.countBoxes.assign.title')
    const text = `${what}\n${t('production.countBoxes.assign.question')}`
    hideAddButton.value = true
    const respuesta = await erp.operation(
      async steps =>
        (await steps.ask(() => confirm({ title, text, onSheet: true }))) &&
        steps.writeReply(() => callExecuteAllocationOfTheElementsManufactured(cajas), {
          preloader: t('production.countBoxes.assign.preloader'),
        }),
      { what },
    )
    if (!respuesta) return
    tellAssignment(respuesta, cajas.length, others)
    if (respuesta.Valor) void reload()
  }

  async function deleteCajas() {
    // Read once, so that the number in the question and the boxes sent agree even if the lists
    // change while the question is open.
    const cajas = selected.value
    const what = t('production.countBoxes.delete.what', { boxes: cajas.length })
    const title = t('production.countBoxes.delete.title')
    const text = `${what}\n${t('production.countBoxes.delete.question')}`
    const respuesta = await erp.operation(
      async steps =>
        (await steps.ask(() => confirm({ title, text, onSheet: true }))) &&
        steps.writeReply(() => callRemoveElaboratedArticle(cajas), { preloader: false }),
      { what },
    )
    if (!respuesta) return
    tellDeletion(respuesta)
    if (respuesta.Valor) void reload()
  }

  return { hideAddButton, assignCajas, deleteCajas }
}
