import type { Locator } from '@playwright/test'

/** What still slides in may be missed by a tap. */
export const atRest = (overlay: Locator) =>
  overlay.evaluate(element => Promise.allSettled(element.getAnimations().map(({ finished }) => finished)))
