/*
 * Builds the reactive form for the packaging of a reprocessing, with its field errors and the
 * state of the family and product choice. Articles and packages per pallet come from the order
 * line, the production line from a store and the destination from a parameter. Watchers carry
 * later changes of the props and the parameter into the same form object, so the caller can keep
 * its reference to it.
 */
import type { FamiliaArticulo } from '@tillora/common/traceability/articulo'
import type { ConfeccionReprocesado, LineaPedidoVentaPicking } from '@tillora/common/traceability/picking'
import { useParamRef } from '@tillora/params'
import { reactive, ref, shallowRef, watch } from 'vue'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

export interface ConfeccionProps {
  orderLine: LineaPedidoVentaPicking | null
  /** The goods go onto a pallet that exists. */
  disablePaleType: boolean
}

/** The packaging of a reprocessing. It starts as the order line's, on the user's own production line. */
export function useConfeccionReprocesado(props: ConfeccionProps) {
  const ubicacion = useParamRef('UbicacionDefectoEntrada')
  // Read once at setup, whereas `ubicacion` stays a ref and is watched below.
  const lineaProduccion = useTraceabilityStore().lineasDeProduccionDelUsuarioDefinidaEnERP

  function articulosOfLinea() {
    const linea = props.orderLine?.LineaPedidoVenta
    return {
      Producto: linea?.InfoProducto ?? null,
      Envase: linea?.InfoEnvase ?? null,
      Pale: (!props.disablePaleType && linea?.InfoPale) || null,
      Marca: props.orderLine?.Marca ?? null,
    }
  }
  const envasesOfLinea = () => ({ EnvasesPorPale: props.orderLine?.LineaPedidoVenta.EnvasesPorPalet ?? null })
  // Kept apart from the line's articles, so that another order line does not overwrite the place
  // that the user has chosen.
  const usualPlace = () => ({
    LineaProduccion: lineaProduccion ?? null,
    UbicacionDestino: ubicacion.value ?? null,
  })

  const form = reactive<ConfeccionReprocesado>({
    ...articulosOfLinea(),
    ...envasesOfLinea(),
    ...usualPlace(),
  })
  watch(
    () => props.orderLine,
    () => Object.assign(form, articulosOfLinea(), envasesOfLinea()),
  )
  // Fixing the pallet empties its type. Going back to false does not bring the line's type back;
  // `restoreProposal` does.
  watch(
    () => props.disablePaleType,
    isFixed => isFixed && (form.Pale = null),
  )
  watch(ubicacion, proposed => (form.UbicacionDestino = proposed ?? null))

  const familia = shallowRef<FamiliaArticulo | null>(null)
  /** Of the family chosen last: it outlasts the clearing of its field. */
  const familyProduct = ref<number>()
  const productDisable = ref(false)
  // Clearing the family blocks the product field when no product is chosen either.
  watch(familia, chosen => {
    familyProduct.value = chosen?.Id ?? familyProduct.value
    productDisable.value = !chosen && !form.Producto
  })
  // After clearing the product, the next one is found through a family.
  watch(
    () => form.Producto,
    chosen => (productDisable.value = !chosen),
  )

  const errors = useFieldErrors({
    Producto: () => !form.Producto && t('common.needToSelectAProduct'),
    Envase: () => !form.Envase && t('common.needToSelectAPackage'),
    Pale: () => !props.disablePaleType && !form.Pale && t('common.needToSelectAPallet'),
    // An unset quantity counts as 0, so null and 0 give the message and 1 passes.
    EnvasesPorPale: () =>
      (form.EnvasesPorPale ?? 0) < 1 && t('commercialization.picking.info.needToSellectPackagesQuantity'),
    LineaProduccion: () => !form.LineaProduccion && t('common.needToSelectAProductionLine'),
    UbicacionDestino: () => !form.UbicacionDestino && t('common.needToSelectADestinationLocation'),
  })

  /** All but the packages per pallet. */
  function restoreProposal() {
    // The watcher on `familia` runs after this function has ended, so it already sees the restored
    // product.
    familia.value = null
    Object.assign(form, articulosOfLinea(), usualPlace())
  }

  return { form, familia, familyProduct, productDisable, errors, restoreProposal }
}
