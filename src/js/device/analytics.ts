/*
 * Chooses once, on loading, where usage reports go. In pretend mode they become notes; otherwise
 * the device's own analytics takes them, and where there is none they are dropped. Callers need
 * not know which one they have.
 */
import { onDevice } from './onDevice'
import { note, pretend } from './pretend'

/** Nothing comes back from a report, and no failure reaches the user. */
export interface Analytics {
  setCollectionEnabled(enabled: boolean): void
  isCollectionEnabled(): Promise<boolean>
  logEvent(name: string, properties: Record<string, string | number | boolean>): void
  setScreenName(name: string): void
  setUserId(id: string): void
  setUserProperty(name: string, value: string): void
}

const inBrowser: Analytics = {
  setCollectionEnabled() {},
  // False whatever was set, as nothing is collected here.
  isCollectionEnabled: async () => false,
  logEvent() {},
  setScreenName() {},
  setUserId() {},
  setUserProperty() {},
}

/**
 * Kept for the pretended version alone, so that a setting can be read back. A reload makes it true
 * again.
 */
let isCollecting = true

const pretended: Analytics = {
  setCollectionEnabled: enabled => void (isCollecting = enabled),
  isCollectionEnabled: async () => isCollecting,
  logEvent: (name, properties) => note('analytics', 'event', name, properties),
  setScreenName: name => note('analytics', 'screen', name),
  setUserId: id => note('analytics', 'user', id),
  setUserProperty: (name, value) => note('analytics', 'property', name, value),
}

export const analytics = pretend ? pretended : (onDevice('analytics') ?? inBrowser)
