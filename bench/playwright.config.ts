import { join, resolve } from 'node:path'
import { defineConfig } from '@playwright/test'
import { home } from '../host/home.mjs'
import journeys from '../playwright.config'

/** As the journeys, but alone on the machine, so that nothing disturbs the figures. */
export default defineConfig({
  ...journeys,
  testDir: '.',
  testMatch: '*.bench.ts',
  globalSetup: join(home, 'journeys/run/host.mjs'),
  outputDir: resolve(home, journeys.outputDir ?? '', 'bench'),
  workers: 1,
  retries: 0,
  timeout: 600_000,
  reporter: './figures.ts',
  // As users have it: the application is kept on the device.
  use: { ...journeys.use, serviceWorkers: 'allow' },
  projects: journeys.projects
    ?.filter(({ name }) => name === 'tablet')
    .map(({ grep: _, ...tablet }) => tablet),
})
