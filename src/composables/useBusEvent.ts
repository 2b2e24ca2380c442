import { onScopeDispose } from 'vue'
import eventBus, { type EventBusEvents } from '@/js/event-bus'

/** Listens for as long as the component lives. */
export function useBusEvent<Name extends keyof EventBusEvents>(
  name: Name,
  handler: (payload: EventBusEvents[Name]) => void,
) {
  eventBus.on(name, handler)
  onScopeDispose(() => eventBus.off(name, handler))
}
