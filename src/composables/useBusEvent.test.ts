/*
 * Two listeners of one event live in scopes of their own. Stopping the first scope must take off
 * its handler alone, so the second emit adds just `second`.
 */
import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import eventBus from '@/js/event-bus'
import { useBusEvent } from './useBusEvent'

it('leaves the other listeners of a name listening when one goes', () => {
  const heard: string[] = []
  const [first] = ['first', 'second'].map(name => {
    const scope = effectScope()
    scope.run(() => useBusEvent('open-notification-show-alert', () => heard.push(name)))
    return scope
  })
  eventBus.emit('open-notification-show-alert')
  first?.stop()
  eventBus.emit('open-notification-show-alert')
  expect(heard).toEqual(['first', 'second', 'second'])
})
