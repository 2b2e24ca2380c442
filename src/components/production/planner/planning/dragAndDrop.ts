import type { LineaProduccionPlanificador, Planification } from '@tillora/common/production/planificador'

export const PLANIFICATION_DRAG_OPTIONS = Object.freeze({
  group: 'planifications',
  handle: '.draggable',
  animation: 200,
  ghostClass: 'card-ghost',
})

export interface PointPlace {
  productionLineId: number
  palletizingPointId: number
}

/** Where pallets go, and in front of which plannings there: of none when they come last. */
export interface Target extends PointPlace {
  before?: number[]
}

const cardsAt = (lines: LineaProduccionPlanificador[], pointId: number) =>
  lines.flatMap(({ PuntosDePaletizado }) => PuntosDePaletizado ?? []).find(({ Id }) => Id === pointId)
    ?.Planificaciones ?? []

const planningIdsOf = (cards: Planification[]) =>
  cards.flatMap(card => card.IdPartesProduccionPrevistoSalidaPuntoPaletizado || [])

/** `lines` as they are shown. `index` does not count the card itself. */
export function targetOf(
  lines: LineaProduccionPlanificador[],
  to: PointPlace,
  dropped: Planification,
  index: number,
) {
  // A pending or a proposed card may have the number of a planned one.
  const isDropped = (card: Planification) =>
    dropped.PuntoPaletizado?.Id === to.palletizingPointId &&
    !card.PropuestoParaPlanificacion &&
    card.Id === dropped.Id
  const others = cardsAt(lines, to.palletizingPointId).filter(card => !isDropped(card))
  return { ...to, before: planningIdsOf(others.slice(index)) }
}

/** Where a planned card stands, for what is to stay there. */
export function ownPlaceOf(lines: LineaProduccionPlanificador[], planned: Planification): Target {
  const { Id: palletizingPointId = 0, LineaProduccion } = planned.PuntoPaletizado ?? {}
  const cards = cardsAt(lines, palletizingPointId)
  const behind = cards.slice(cards.findIndex(({ Id }) => Id === planned.Id) + 1)
  return { productionLineId: LineaProduccion?.Id ?? 0, palletizingPointId, before: planningIdsOf(behind) }
}

/** For a card that stays at its point. Put last of those that a filter shows, it has not passed the hidden ones. */
export function targetWithinPoint(
  shown: LineaProduccionPlanificador[],
  all: LineaProduccionPlanificador[],
  to: PointPlace,
  dropped: Planification,
  index: number,
) {
  const target = targetOf(shown, to, dropped, index)
  const last = cardsAt(shown, to.palletizingPointId).findLast(
    ({ Id, PropuestoParaPlanificacion }) => !PropuestoParaPlanificacion && Id !== dropped.Id,
  )
  return target.before.length || !last ? target : ownPlaceOf(all, last)
}

const LINE_ID = 'data-production-line-id'

/** Where a list of cards stands: at a palletizing point, or in the pending column. */
export type Place = PointPlace | 'pending'

export const attributesOf = (place: Place) =>
  place === 'pending'
    ? { 'data-planification-type': 'pending' }
    : {
        'data-planification-type': 'planned',
        [LINE_ID]: place.productionLineId,
        'data-palletizing-point-id': place.palletizingPointId,
      }

/** The line over which a finger or the mouse has let go. */
export function lineUnder(event?: Event) {
  const point = event instanceof TouchEvent ? event.changedTouches[0] : event
  if (!(point instanceof MouseEvent || point instanceof Touch) || event?.type.endsWith('cancel')) return
  const line = document.elementFromPoint(point.clientX, point.clientY)?.closest<HTMLElement>(`[${LINE_ID}]`)
  return Number(line?.getAttribute(LINE_ID))
}

export const placeOf = ({ dataset }: HTMLElement): Place =>
  dataset.planificationType === 'planned'
    ? {
        productionLineId: Number(dataset.productionLineId),
        palletizingPointId: Number(dataset.palletizingPointId),
      }
    : 'pending'
