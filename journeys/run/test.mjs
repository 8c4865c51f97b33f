import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { home } from '../../host/home.mjs'
import { installPackages } from '../../host/install.mjs'
import { installBroker } from '../../service/installBroker.mjs'
import { installBrowser, installWebKit } from './browser.mjs'

/** @typedef {{ passed: number, failed: number, skipped: number }} Count */

const reports = mkdtempSync(join(tmpdir(), 'quorvi-tests-'))
const unitReport = join(reports, 'unit.json')
const journeysReport = join(reports, 'journeys.json')

/** @type {{ title: string, command: string[], env?: Record<string, string>, count?: () => Count }[]} */
const checks = [
  { title: 'Types', command: ['typescript/bin/tsc', '--noEmit'] },
  { title: 'Style and import cycles', command: ['@biomejs/biome/bin/biome', 'check'] },
  {
    title: 'Unit tests',
    command: [
      'vitest/vitest.mjs',
      'run',
      '--reporter=default',
      '--reporter=json',
      `--outputFile.json=${unitReport}`,
    ],
    count() {
      const { numPassedTests, numFailedTests, numPendingTests } = read(unitReport)
      return { passed: numPassedTests, failed: numFailedTests, skipped: numPendingTests }
    },
  },
  {
    title: 'Journeys',
    // What fails once on a busy machine is played again; what fails twice is a fault.
    command: ['@playwright/test/cli.js', 'test', '--retries=1', '--reporter=list,json'],
    env: { PLAYWRIGHT_JSON_OUTPUT_FILE: journeysReport },
    count() {
      const { expected, flaky, unexpected, skipped } = read(journeysReport).stats
      return { passed: expected + flaky, failed: unexpected, skipped }
    },
  },
]

try {
  installPackages()
  installBrowser()
  installWebKit()
} catch (error) {
  console.error(error instanceof Error ? error.message : error)
  process.exit(1)
}
try {
  installBroker()
} catch (error) {
  // Only what is about the chat fails then.
  console.warn(error instanceof Error ? error.message : error)
}

/** @type {Count} */
const total = { passed: 0, failed: 0, skipped: 0 }
for (const { title, command, env, count } of checks) {
  console.log(`\n${title}`)
  const [script = '', ...options] = command
  const { status } = spawnSync(process.execPath, [join(home, 'node_modules', script), ...options], {
    cwd: home,
    stdio: 'inherit',
    env: { ...process.env, ...env },
  })
  const counted = count?.() ?? { passed: status === 0 ? 1 : 0, failed: 0, skipped: 0 }
  total.passed += counted.passed
  // A check can also fail as a whole: a file that doesn't load, a build that breaks.
  total.failed += status === 0 ? counted.failed : Math.max(1, counted.failed)
  total.skipped += counted.skipped
}
rmSync(reports, { recursive: true })

console.log(
  `\n${total.passed} passed, ${total.failed} failed${total.skipped ? `, ${total.skipped} skipped` : ''}`,
)
process.exitCode = total.failed ? 1 : 0

/** A check that broke off before its first test leaves no report. */
function read(/** @type {string} */ report) {
  try {
    return JSON.parse(readFileSync(report, 'utf8'))
  } catch {
    return {
      numPassedTests: 0,
      numFailedTests: 0,
      numPendingTests: 0,
      stats: { expected: 0, flaky: 0, unexpected: 0, skipped: 0 },
    }
  }
}
