/*
 * Installs the packages and the browser, then runs the benchmarks with Playwright in a child
 * process that shares this terminal. The choice to keep the figures travels in an environment
 * variable, because `--keep` is taken out of the options handed to Playwright.
 */
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { home } from '../host/home.mjs'
import { installPackages } from '../host/install.mjs'
import { installBrowser } from '../journeys/run/browser.mjs'

// Measures everything, or the files named; with --keep the figures become the baselines.
const options = process.argv.slice(2)
const files = options.filter((option) => option !== '--keep')

installPackages()
installBrowser()
if (spawnSync('ogr2ogr', ['--version']).status !== 0)
  console.log('Without native tools to measure beside. Debian has them: apt-get install gdal-bin')
const { status } = spawnSync(
  process.execPath,
  [
    join(home, 'node_modules/@playwright/test/cli.js'),
    'test',
    '--config=bench/playwright.config.ts',
    ...files,
  ],
  {
    cwd: home,
    stdio: 'inherit',
    env: { ...process.env, QUORVI_KEEP: options.includes('--keep') ? 'yes' : '' },
  },
)
// The status is null if a signal ended the child; that counts as a failure.
process.exitCode = status ?? 1
