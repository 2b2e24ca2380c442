import type { Planification } from '@tillora/common/production/planificador'

/**
 * The ids of all plannings of a point after a card was dropped at `newIndex` of those shown.
 * The shown ones change places among themselves; those that a filter hides keep theirs.
 */
export function reorderedIds(
  all: Planification[],
  shown: Planification[],
  moved: Planification,
  newIndex: number,
) {
  const cards = shown.filter(card => card.PropuestoParaPlanificacion || card.Id !== moved.Id)
  cards.splice(newIndex, 0, moved)
  const queue = cards.filter(card => !card.PropuestoParaPlanificacion)
  const shownIds = new Set(queue.map(({ Id }) => Id))
  return all
    .map(planned => (shownIds.has(planned.Id) ? queue.shift() : planned))
    .flatMap(planned => planned?.IdPartesProduccionPrevistoSalidaPuntoPaletizado || [])
}
