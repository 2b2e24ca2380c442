/*
 * Builds lines that have no sales order from a customer, an address and a product. The three refs
 * hold the line being entered; `add` moves them into `lineas` and empties them, and `submit` does
 * the same with a complete entry before it hands the lines to `goOn` of `useDraft`.
 */
import { sameRecord } from '@tillora/common/entidad'
import type { Cliente, Direccion } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { computed, shallowRef } from 'vue'
import { useBloqueoSheet } from '@/components/common/reading/useBloqueoSheet'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { SIN_PEDIDO } from '../expeditionKind'
import { useDraft, type DraftProps } from './useDraft'

/** A slot is made for each, and a barcode typed as a count would ask for millions. */
const MOST_PALES = 1000

export function useNoSalesLines(props: DraftProps) {
  const { lineas, remove, goOn, goBack } = useDraft(props, SIN_PEDIDO)
  const cliente = shallowRef<Cliente | null>(null)
  const direccion = shallowRef<Direccion | null>(null)
  const producto = shallowRef<Articulo | null>(null)
  const { sheet: bloqueoSheet, admit } = useBloqueoSheet()
  const isComplete = computed(() => !!cliente.value && !!direccion.value && !!producto.value)

  function chooseCliente(chosen: Cliente | null) {
    const allowed = admit(chosen, t('common.customer'))
    // The address belongs to the customer, so another customer clears it, while choosing the same
    // one again keeps it. The comparison needs the former value and must come before the
    // assignment.
    if (!sameRecord(allowed, cliente.value)) direccion.value = null
    cliente.value = allowed
  }

  const chooseProducto = (chosen: Articulo | null) =>
    void (producto.value = admit(chosen, t('common.article')))

  function add() {
    if (!isComplete.value) return
    // A line starts with one pallet planned and no slots. `TemporalId` follows the length of the
    // list, so with 2 lines present the new one gets 3.
    lineas.value.push({
      Id: 0,
      TemporalId: lineas.value.length + 1,
      Cliente: cliente.value,
      Direccion: direccion.value,
      Producto: producto.value,
      CantidadTotalPales: 1,
      Desglose: [],
    })
    // Emptying the fields makes `isComplete` false, so a second `submit` does not add the same
    // line again.
    cliente.value = direccion.value = producto.value = null
  }

  function submit() {
    // What the fields show goes along.
    if (isComplete.value) add()
    else if (cliente.value || producto.value) {
      // A field that is filled in leaves `false` here, which the filter drops. With only a
      // customer chosen, the message names the address and the article.
      const missing = [
        !cliente.value && t('common.customer'),
        !direccion.value && t('common.address'),
        !producto.value && t('common.article'),
      ]
      const text = missing.filter(Boolean).join(', ')
      return BkNotification.Failure(t('commercialization.common.needToFillFields', { text }))
    }
    // Comes after `add`, so the line just added is checked too. A count of 1000 passes and 1001 is
    // refused, in which case the lines stay for correction.
    if (lineas.value.some(({ CantidadTotalPales }) => CantidadTotalPales > MOST_PALES))
      return BkNotification.Failure(t('commercialization.info.tooManyPallets', { most: MOST_PALES }))
    return goOn(lineas.value)
  }

  return {
    lineas,
    cliente,
    direccion,
    producto,
    bloqueoSheet,
    isComplete,
    chooseCliente,
    chooseProducto,
    add,
    remove,
    submit,
    goBack,
  }
}
