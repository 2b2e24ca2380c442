import { sameRecord } from '@tillora/common/entidad'
import type { LineaExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import { ref, shallowReactive, watch, type Ref } from 'vue'
import { useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { alerted, withRefusal } from '../erpFailure'
import type { ExpeditionKind } from '../expeditionKind'
import { findLinea } from '../loading/posiciones'
import { fetchOrden, numberOf, subjectOf } from '../ordenCarga'
import { newOrden } from './draft'

export interface DraftProps {
  expeditionDocument?: OrdenCarga | null
  /** The lines are added to that order, which exists. */
  editable?: boolean
}

interface Save {
  drafted: LineaExpedicion[]
  /** How many lines the order has once it has gone through. */
  count: number
}

/** The lines that a page gathers, and their way into a new order or an existing one. */
export function useDraft({ expeditionDocument, editable }: DraftProps, kind: ExpeditionKind) {
  const { stack, isActive } = usePage()
  const orden = shallowReactive(expeditionDocument ?? newOrden())
  const erp: ErpCall = useErpCall({ subject: subjectOf(orden), reload: editable ? reload : undefined })
  const lineas = ref([]) as Ref<LineaExpedicion[]>
  /** The save that got no answer. */
  let unconfirmed: Save | undefined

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
  async function findSaved(steps: ErpSteps, { count }: Save) {
    const present = await steps.read(() => fetchOrden(orden))
    if (present === undefined) return
    return (present?.Lineas?.length ?? 0) >= count ? present : null
  }

  async function goOnWith(saved: OrdenCarga, drafted: LineaExpedicion[]) {
    unconfirmed = undefined
    Object.assign(orden, saved)
    lineas.value = lineas.value.filter(linea => !drafted.includes(linea))
    // Lines taken since that save still wait for theirs.
    if (isActive.value && !lineas.value.length)
      await stack.returnTo(kind.paths.document, { expeditionDocument: saved, reload: true })
    else BkNotification.Toast(t('commercialization.info.loadingOrderSaved', { order: numberOf(saved) }))
  }

  /** A save that was still under way when this page opened may have added these very lines. */
  async function reload() {
    const present = await erp.read(() => fetchOrden(orden))
    if (!present) return
    const added =
      present.Lineas?.filter(linea => !orden.Lineas?.some(known => sameRecord(known, linea))) ?? []
    const drafted = lineas.value.filter(linea => findLinea(added, linea))
    if (drafted.length) await goOnWith(present, drafted)
    else Object.assign(orden, present)
  }

  const addToOrden = (ready: LineaExpedicion[]) =>
    erp.operation(async steps => {
      const Lineas = [...(orden.Lineas ?? []), ...ready]
      const save = { drafted: [...lineas.value], count: Lineas.length }
      if (unconfirmed) {
        const earlier = await findSaved(steps, unconfirmed)
        if (earlier !== null) return earlier && goOnWith(earlier, unconfirmed.drafted)
        unconfirmed = undefined
      }

      const done = await steps.write(() => withRefusal(kind.callSave({ ...orden, Lineas })), {
        ...alerted(kind.text('common.warning')),
        preloader: kind.text('commercialization.info.editingLoadingOrder'),
        reload: () => (unconfirmed = save),
      })
      const saved = done?.reply || (unconfirmed && (await findSaved(steps, save)))
      if (saved) await goOnWith(saved, save.drafted)
    })

  return { erp, lineas, goOn: editable ? addToOrden : toHeader }
}
