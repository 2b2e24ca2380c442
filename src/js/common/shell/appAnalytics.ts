/*
 * Forwards analytics calls to the device module and adds two helpers built from several calls.
 */
import { analytics } from '@/js/device/analytics'

export const appAnalytics = {
  setAnalyticsCollectionEnabled: analytics.setCollectionEnabled,
  isAnalyticsCollectionEnabled: analytics.isCollectionEnabled,
  logEvent: analytics.logEvent,
  setScreenName: analytics.setScreenName,
  setUserId: analytics.setUserId,

  setUserProperties(properties: Record<string, string>) {
    for (const [name, value] of Object.entries(properties)) analytics.setUserProperty(name, value)
  },
  // One path serves as both the screen name and the event's page_path.
  logPageView(path: string) {
    analytics.setScreenName(path)
    analytics.logEvent('page_view', { page_path: path })
  },
}
