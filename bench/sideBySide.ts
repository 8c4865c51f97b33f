import { spawnSync } from 'node:child_process'
import { expect } from '@playwright/test'
import { note } from './measure'

/** Debian's package "gdal-bin" brings them. */
const hasTools = spawnSync('ogr2ogr', ['--version']).status === 0

/** Runs a tool of the same library as it is without a browser. */
export function runTool(name: string, ...options: string[]): void {
  const { status, stderr } = spawnSync(name, options)
  if (status !== 0) throw new Error(`${name}: ${stderr}`)
}

interface Rivals {
  /** Works on the turn of this number. */
  ours(turn: number): Promise<unknown>
  native(turn: number): unknown
  /** How many times as long as the native tool ours may take. */
  most: number
  /** After the one that warms up. */
  turns?: number
}

/** Measures ours and the native tool in turn, so that both have the same machine. The first turn only warms up. */
export async function sideBySide(name: string, { ours, native, most, turns = 3 }: Rivals): Promise<void> {
  const taken = { ours: [] as number[], native: [] as number[] }
  const time = async (list: number[], work: () => unknown) => {
    const start = performance.now()
    await work()
    list.push(performance.now() - start)
  }
  for (let turn = 0; turn <= turns; turn++) {
    await time(taken.ours, () => ours(turn))
    if (hasTools) await time(taken.native, () => native(turn))
  }
  note(`${name}, first time (ms)`, taken.ours[0]!)
  const middle = (list: number[]) => list.slice(1).sort((a, b) => a - b)[Math.floor(turns / 2)]!
  note(`${name} (ms)`, middle(taken.ours))
  if (!hasTools) return
  note(`${name}, by the native tool (ms)`, middle(taken.native))
  const share = middle(taken.ours) / middle(taken.native)
  note(`${name}, times the native tool`, share)
  // Later figures are wanted all the same.
  expect.soft(share).toBeLessThanOrEqual(most)
}
