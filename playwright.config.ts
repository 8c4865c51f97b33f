import { availableParallelism } from 'node:os'
import { basename, dirname, join } from 'node:path'
import { defineConfig } from '@playwright/test'
import { builtFolder } from './host/home.mjs'
import { findBrowser } from './journeys/run/browser.mjs'

const touch = { hasTouch: true, isMobile: true }

export default defineConfig({
  testDir: 'journeys',
  globalSetup: './journeys/run/host.mjs',
  // A build folder of one's own brings a results folder of one's own.
  outputDir: process.env.QUORVI_DIST
    ? join(dirname(builtFolder), `${basename(builtFolder)}-results`)
    : 'test-results',
  fullyParallel: true,
  // A browser keeps two processors busy.
  workers: Math.max(1, Math.floor(availableParallelism() / 2)),
  forbidOnly: Boolean(process.env.CI),
  // Generous, for a slow or busy machine: only what fails takes so long.
  timeout: 240_000,
  expect: { timeout: 20_000 },
  reporter: 'list',
  use: {
    locale: 'en-US',
    // Servers that journeys bring along are on this machine.
    permissions: ['local-network-access'],
    // Says which step never ended, in place of a journey that took too long.
    actionTimeout: 60_000,
    // A trace costs as much as the journey itself.
    trace: 'on-first-retry',
    // Installing the application after each opening costs more than opening it. Journeys about that allow it.
    serviceWorkers: 'block',
    launchOptions: {
      executablePath: findBrowser(),
      // Nothing outside this machine is called; a journey that needs a foreign server stands in for it with a route.
      args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1'],
    },
  },
  // A journey runs on the phone, unless its title carries @tablet (there alone) or @both.
  projects: [
    { name: 'phone', grepInvert: /@tablet/, use: { ...touch, viewport: { width: 390, height: 844 } } },
    { name: 'tablet', grep: /@tablet|@both/, use: { ...touch, viewport: { width: 1280, height: 800 } } },
  ],
})
