import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { storeToRefs } from 'pinia'
import { onScopeDispose, ref } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callMovimientoMercanciaCambioUbicacion } from '@/js/services/traceability/ubicaciones'
import { useWarehouseStore } from '@/js/stores/warehouse'
import { formatNumber } from '@/js/utils/number'
import type { ScanMode } from './scanModes'
import { chosenOf, unitOf } from './stockChoice'
import { byArticulo, groupsOf } from './stockGroups'
import { useStockList } from './useStockList'

export function useStockMove() {
  const { LimpiarListaExistencias, ...list } = useStockList()
  const { lineas } = list
  const { listaExistenciasSeleccionadasMovMerc: chosen } = storeToRefs(useWarehouseStore())
  const mode = ref<ScanMode>('UL')
  const locationSelected = ref<Ubicacion | null>(null)
  const isDestinationOpen = ref(false)
  const erp = useErpCall({ subject: () => lineas.value.map(unitOf), reload })
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  function reload() {
    isDestinationOpen.value = false
    return list.reload()
  }

  function startAfresh() {
    LimpiarListaExistencias()
    locationSelected.value = null
  }

  /** False when the user would rather keep what is listed. */
  async function changeMode(next: ScanMode) {
    const question = { title: t('stockMovements.discard.title'), text: t('stockMovements.discard.text') }
    if (lineas.value.length && !(await confirm(question))) return false
    startAfresh()
    mode.value = next
    return true
  }

  function EventCheckBtn() {
    chosen.value = lineas.value.filter(({ checked }) => checked)
    for (const linea of chosen.value) linea.CantidadFinal = linea.Seleccion
    isDestinationOpen.value = true
  }

  /** Loose stock shows by warehouse: after a move inside one, a reload gives the same figures as before. */
  function repeatOfLooseMove() {
    const destino = locationSelected.value
    if (mode.value === 'UL' || !destino) return
    const articulos = groupsOf(chosen.value, byArticulo)
    const goods = articulos.map(({ name, items }) => `${name}: ${formatNumber(chosenOf(items), 6)}`)
    return {
      key: `movimiento:${destino.Id}:${articulos.map(({ Id }) => Id).sort()}`,
      what: `${goods.join(', ')} → ${destino.Nombre}`,
      onAlreadyDone: startAfresh,
    }
  }

  async function MoveMerchandise() {
    if (!isDestinationOpen.value) return
    await erp.operation(async steps => {
      isDestinationOpen.value = false
      const sent = chosen.value.map(linea => ({ ...linea, Cantidad: linea.Seleccion }))
      const idUbicacion = locationSelected.value?.Id ?? 0
      const done = await steps.writeAction(
        () => callMovimientoMercanciaCambioUbicacion(sent, idUbicacion, 0),
        {
          preloader: t('stockMovements.moving'),
          askBeforeRepeat: repeatOfLooseMove(),
          onRefused: () => BkNotification.Failure(t('stockMovements.notMoved')),
        },
      )
      if (!done) return
      BkNotification.Toast(t('stockMovements.moved'))
      if (!isLeft) startAfresh() // Otherwise the store holds another page's lines by now.
    })
  }

  return {
    ...list,
    mode,
    chosen,
    locationSelected,
    isDestinationOpen,
    changeMode,
    EventCheckBtn,
    MoveMerchandise,
  }
}
