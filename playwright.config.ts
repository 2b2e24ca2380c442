import { defineConfig } from '@playwright/test'
import { findBrowser } from './e2e/support/findBrowser'

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  workers: Number(process.env.WORKERS) || (process.env.CI ? '100%' : '60%'),
  retries: process.env.CI ? 2 : 0, // A test that needed another try is listed as flaky.
  reporter: 'dot',
  timeout: 60_000,
  expect: { timeout: 10_000 },
  use: {
    actionTimeout: 15_000,
    viewport: { width: 1280, height: 800 },
    locale: 'es-ES',
    serviceWorkers: 'block', // What one fetches, a test cannot intercept.
    reducedMotion: 'reduce', // Every frame of a slide is drawn by the processor, and waited for.
    launchOptions: {
      executablePath: await findBrowser(),
      // A page lives for seconds: optimising its code and collecting its garbage cost more than they save.
      args: ['--js-flags=--no-opt --no-maglev --min-semi-space-size=32'],
    },
  },
})
