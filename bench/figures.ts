/*
 * Reads the annotations of type figure that tests leave behind, and prints a line for each with
 * its change against the stored baseline. With QUORVI_KEEP set, new figures replace the old ones
 * in memory and are written back once at the end. The baseline file must exist and hold JSON, or
 * the reporter fails when it is made.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Reporter, TestCase, TestResult } from '@playwright/test/reporter'
import { home } from '../host/home.mjs'

const baselineFile = join(home, 'bench/baselines.json')

/** Prints each figure beside its baseline. Baselines were taken on another day, perhaps on another machine. */
export default class Figures implements Reporter {
  private readonly baselines: Record<string, number> = JSON.parse(readFileSync(baselineFile, 'utf8'))

  onTestEnd(test: TestCase, result: TestResult): void {
    if (result.status !== 'passed') console.log(`${test.title}: ${result.error?.message ?? result.status}`)
    for (const { type, description = '' } of result.annotations) {
      if (type !== 'figure') continue
      const [name = '', figure] = description.split('\t')
      const now = Math.round(Number(figure) * 10) / 10
      const before = this.baselines[name]
      // 110 against 100 gives 10 %. A baseline of 0 counts as none, which avoids dividing by it.
      const change = before ? `${Math.round((now / before - 1) * 100)} %` : 'new'
      console.log(
        `${name.padEnd(50)}${String(now).padStart(10)}${String(before ?? '').padStart(10)}${change.padStart(8)}`,
      )
      if (process.env.QUORVI_KEEP) this.baselines[name] = now
    }
  }

  onEnd(): void {
    if (process.env.QUORVI_KEEP) writeFileSync(baselineFile, `${JSON.stringify(this.baselines, null, 2)}\n`)
  }
}
