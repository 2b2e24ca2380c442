import type { WorkPartItem } from '@tillora/common/reparaciones'
import { hasEnded, hasState } from '../partStates'

export type CardAction = 'startRoute' | 'pauseRoute' | 'resumeRoute' | 'startPart' | 'access'

/** The part to which somebody is travelling now. Only the first one of the list whose travel has begun counts. */
export function runningRouteOf(parts: readonly WorkPartItem[]) {
  const first = parts.find(part => hasState(part, 'routeStarted'))
  return first?.NumeroTrabajadoresActivos ? first : undefined
}

function routeActionOf(part: WorkPartItem, runningRoute?: WorkPartItem): CardAction | undefined {
  if (!part.TrabajosEnDomicilio) return
  if (hasState(part, 'createdStreet') && !runningRoute) return 'startRoute'
  if (hasState(part, 'routeStarted')) return part.TieneIntervencionActiva ? 'pauseRoute' : 'resumeRoute'
}

function canStart(part: WorkPartItem, runningRoute?: WorkPartItem) {
  if (runningRoute && runningRoute.Id_ParteProduccion !== part.Id_ParteProduccion) return false
  return part.TrabajosEnDomicilio
    ? hasState(part, 'routeStarted') && part.NumeroTrabajadoresActivos !== 0
    : hasState(part, 'createdWorkshop')
}

/** The buttons of a card, in their order. */
export function cardActionsOf(part: WorkPartItem, runningRoute?: WorkPartItem): CardAction[] {
  if (hasEnded(part)) return ['access']
  return [
    routeActionOf(part, runningRoute),
    canStart(part, runningRoute) && ('startPart' as const),
    hasState(part, 'started', 'valued') && ('access' as const),
  ].filter(action => !!action)
}
