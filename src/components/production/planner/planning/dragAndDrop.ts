import type { LineaProduccionPlanificador, Planification } from '@tillora/common/production/planificador'

export const PLANIFICATION_DRAG_OPTIONS = Object.freeze({
  group: 'planifications',
  handle: '.draggable',
  animation: 200,
  ghostClass: 'card-ghost',
  // The browser's own dragging needs a long press; on the body, the card is not cut off at its column's edge.
  forceFallback: true,
  fallbackOnBody: true,
  // On a phone the page's upper edge lies under its bar.
  scrollSensitivity: 110,
  // Released where it is refused, a card would stay in the last list that it was dragged across.
  revertOnSpill: true,
})

export interface PointPlace {
  productionLineId: number
  palletizingPointId: number
}

/** Where pallets go, and in front of which plannings there. Without any they come last. */
export interface Target extends PointPlace {
  before?: number[]
}

/** `lines` as they are shown. `index` does not count the card itself. */
export function targetOf(
  lines: LineaProduccionPlanificador[],
  to: PointPlace,
  dropped: Planification,
  index: number,
): Target {
  const points = lines.flatMap(({ PuntosDePaletizado }) => PuntosDePaletizado ?? [])
  const cards = points.find(({ Id }) => Id === to.palletizingPointId)?.Planificaciones ?? []
  // A pending or a proposed card may have the number of a planned one.
  const isDropped = (card: Planification) =>
    dropped.PuntoPaletizado?.Id === to.palletizingPointId &&
    !card.PropuestoParaPlanificacion &&
    card.Id === dropped.Id
  const behind = cards.filter(card => !isDropped(card)).slice(index)
  return { ...to, before: behind.flatMap(card => card.IdPartesProduccionPrevistoSalidaPuntoPaletizado || []) }
}

/** Where a list of cards stands: at a palletizing point, or in the pending column. */
export type Place = PointPlace | 'pending'

export const attributesOf = (place: Place) =>
  place === 'pending'
    ? { 'data-planification-type': 'pending' }
    : {
        'data-planification-type': 'planned',
        'data-production-line-id': place.productionLineId,
        'data-palletizing-point-id': place.palletizingPointId,
      }

export const placeOf = ({ dataset }: HTMLElement): Place =>
  dataset.planificationType === 'planned'
    ? {
        productionLineId: Number(dataset.productionLineId),
        palletizingPointId: Number(dataset.palletizingPointId),
      }
    : 'pending'
