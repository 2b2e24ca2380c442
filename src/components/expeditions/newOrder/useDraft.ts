import type { LineaExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import { ref, shallowReactive, watch, type Ref } from 'vue'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { alerted, withRefusal } from '../erpFailure'
import type { ExpeditionKind } from '../expeditionKind'
import { fetchOrden, numberOf, subjectOf } from '../ordenCarga'
import { newOrden } from './draft'

export interface DraftProps {
  expeditionDocument?: OrdenCarga | null
  /** The lines are added to that order, which exists. */
  editable?: boolean
}

/** The lines that a page gathers, and their way into a new order or an existing one. */
export function useDraft({ expeditionDocument, editable }: DraftProps, kind: ExpeditionKind) {
  const { stack, isActive } = usePage()
  const orden = shallowReactive(expeditionDocument ?? newOrden())
  const erp = useErpCall({ subject: subjectOf(orden) })
  const lineas = ref([]) as Ref<LineaExpedicion[]>
  /** How many lines the order has if the save that got no answer went through. */
  let unconfirmedCount = 0

  // The header page writes the saved order into this one, also when its reply comes after the user is back here.
  watch(
    () => orden.Id,
    id => id && (lineas.value = []),
  )

  function toHeader(ready: LineaExpedicion[]) {
    Object.assign(orden, orden.Id ? newOrden() : {}, { Lineas: ready })
    return stack.open(kind.paths.header, { expeditionDocument: orden, returnToNoSalesOrder: !kind.conPedido })
  }

  /** The order with the lines of that save; null if it has not got them, undefined if it cannot be read. */
  async function findSaved(steps: ErpSteps) {
    const present = await steps.read(() => fetchOrden(orden))
    if (present === undefined) return
    return (present?.Lineas?.length ?? 0) >= unconfirmedCount ? present : null
  }

  async function save(steps: ErpSteps, Lineas: LineaExpedicion[]) {
    const earlier = unconfirmedCount ? await findSaved(steps) : null
    if (earlier !== null) return earlier

    const done = await steps.write(() => withRefusal(kind.callSave({ ...orden, Lineas })), {
      ...alerted(kind.text('common.warning')),
      preloader: kind.text('commercialization.info.editingLoadingOrder'),
      reload: () => (unconfirmedCount = Lineas.length),
    })
    return done?.reply || (unconfirmedCount ? findSaved(steps) : undefined)
  }

  const addToOrden = (ready: LineaExpedicion[]) =>
    erp.operation(async steps => {
      const saved = await save(steps, [...(orden.Lineas ?? []), ...ready])
      if (!saved) return
      lineas.value = []
      if (isActive.value)
        await stack.returnTo(kind.paths.document, { expeditionDocument: saved, reload: true })
      else BkNotification.Toast(t('commercialization.info.loadingOrderSaved', { order: numberOf(saved) }))
    })

  return { erp, lineas, goOn: editable ? addToOrden : toHeader }
}
