import { defineConfig } from '@playwright/test'
import { findChromium, findLightChromium } from './scripts/chromium.ts'

// Found once, by the process that starts the workers.
process.env.CHROMIUM_PATH ||= findChromium()
const launchedBy = (executablePath: string) => ({
  launchOptions: {
    executablePath,
    args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
  },
})
const NOTICES = '**/push.test.ts'

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.test.ts',
  globalSetup: './tests/buildFirst.ts',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  // On a busy machine one of a thousand may look too early. The report names it as flaky.
  retries: 1,
  workers: process.env.CI ? 6 : '75%',
  // A busy machine can keep a page waiting for much longer than it would wait alone.
  timeout: 120_000,
  expect: { timeout: 15_000 },
  reporter: [['list', { printSteps: false }]],
  use: {
    viewport: { width: 390, height: 844 },
    locale: 'es-VE',
    timezoneId: 'America/Caracas',
    // Spinners and fades only cost time here; the application stands still for who prefers that.
    contextOptions: { reducedMotion: 'reduce' },
    // Of the second run, which may pass: with each first one recorded, the suite takes half as long again.
    trace: 'on-first-retry',
  },
  projects: [
    { name: 'screens', testIgnore: NOTICES, use: launchedBy(findLightChromium()) },
    { name: 'notices', testMatch: NOTICES, use: launchedBy(process.env.CHROMIUM_PATH) },
  ],
})
