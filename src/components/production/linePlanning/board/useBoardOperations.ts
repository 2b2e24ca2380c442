import { shallowRef, watch } from 'vue'
import { useGroupedOperations } from '@/components/common/customOperations/useGroupedOperations'
import { usePolling } from '@/composables/usePolling'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { BOARD_FORM, heldPlanningId, parteIdOf, planningIdOf, type Card } from './boardCards'
import { REFRESH_MS, type Board } from './useBoard'
import type { CardList } from './useCardList'

/** The ERP's own operations on the cards, which also tell what an integrated line is working on. */
export function useBoardOperations({ linea, punto, planned, pending }: Board) {
  const ofPlanned = useGroupedOperations(BOARD_FORM, 'PCTarjetaPlanificacion')
  const ofPending = useGroupedOperations(BOARD_FORM, 'PCTarjetaPendientePlanificacion')
  /** Null where the outside line system has no say. `IdEntidad` is the planning that it holds. */
  const korvanel = shallowRef<{ EsKorvanel: boolean; IdEntidad?: number } | null>(null)

  /** Also when a card has come that none of the loads has brought: by a move, or from another tablet. */
  function afterEachLoad(list: CardList, idOf: (card: Card) => number | undefined, then: () => unknown) {
    let asked: (number | undefined)[] = []
    watch([() => list.state, () => list.cards], ([state, cards], [before]) => {
      const ids = cards.map(idOf)
      if (state === 'loading' || state === 'none') return
      if (state === before && ids.every(id => !id || asked.includes(id))) return
      asked = ids
      then()
    })
  }

  afterEachLoad(pending, parteIdOf, () => {
    const ids = pending.cards.flatMap(card => parteIdOf(card) ?? [])
    if (ids.length) void ofPending.load(ids)
  })

  async function loadOfPlanned() {
    const at = punto.value
    const ids = planned.cards.map(planningIdOf)
    if (!ofPlanned.isCustomized.value) return
    if (ids.length) await ofPlanned.load(ids)
    const EsKorvanel = !!linea.value?.DispositivoBaseDatos
    // An integrated line offers no other points than those of the integration.
    if (at === punto.value && at?.UsoEnIntegracion)
      korvanel.value = {
        EsKorvanel,
        IdEntidad: EsKorvanel ? heldPlanningId(ofPlanned.datos.value) : undefined,
      }
  }
  afterEachLoad(planned, planningIdOf, loadOfPlanned)
  // The line's own system goes on to the next order by itself.
  usePolling(loadOfPlanned, () => (korvanel.value?.EsKorvanel ? REFRESH_MS : 0))
  watch(punto, () => (korvanel.value = null))

  const isMovable = (card: Card) =>
    !!planningIdOf(card) && card.TipoEstado !== 1 && planningIdOf(card) !== korvanel.value?.IdEntidad

  function ComprobarAlEliminar() {
    if (korvanel.value)
      BkNotification.Failure(t('production.manageProductionLines.info.unplanifyToMoveToastText'))
  }

  return {
    plannedOperations: ofPlanned.datos,
    pendingOperations: ofPending.datos,
    korvanel,
    isMovable,
    ComprobarAlEliminar,
  }
}
