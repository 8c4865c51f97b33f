import { readFileSync, writeFileSync } from 'node:fs'
import type { BrowserContext } from '@playwright/test'
import { test } from '../journeys/fixtures/app'

export { test }

/** Does the work several times and notes the middle one of the times, in milliseconds. */
export async function measure(name: string, work: () => Promise<unknown>, times = 5): Promise<void> {
  const taken: number[] = []
  for (let turn = 0; turn < times; turn++) {
    const start = performance.now()
    await work()
    taken.push(performance.now() - start)
  }
  note(name, taken.sort((a, b) => a - b)[Math.floor(times / 2)] ?? 0)
}

/** Notes a figure that was measured elsewhere, inside the page for example. Less is better, but for pictures a second. */
export function note(name: string, figure: number): void {
  test.info().annotations.push({ type: 'figure', description: `${name}\t${figure}` })
}

/** Seconds of processor time that the whole browser has used: without a graphics card, it draws in a process of its own. */
export async function processorTime(context: BrowserContext): Promise<number> {
  const session = await context.browser()!.newBrowserCDPSession()
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  await session.detach()
  return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
}

/** Notes how much processor time a minute of something takes, in ms: 600 are 1 % of one processor. */
export async function noteMinute(
  context: BrowserContext,
  name: string,
  meanwhile: () => Promise<unknown>,
): Promise<void> {
  const [start, before] = [performance.now(), await processorTime(context)]
  await meanwhile()
  const minutes = (performance.now() - start) / 60_000
  note(`${name}: processor time a minute (ms)`, (1000 * ((await processorTime(context)) - before)) / minutes)
}

/** What the largest page process ever held, in MB; only Linux tells. */
export async function mostMemory(context: BrowserContext): Promise<number | undefined> {
  const held = (await pageProcesses(context)).map((id) => kilobytes(id, 'VmHWM') / 1024)
  return held.length > 0 ? Math.max(...held) : undefined
}

/** What a piece of work made the page hold at most beyond what it held before, in MB; only Linux tells. */
export async function memoryFor(context: BrowserContext, work: () => Promise<unknown>): Promise<number> {
  const pages = await pageProcesses(context)
  const before = pages.map((id) => {
    // Forgets the most that it has held.
    writeFileSync(`/proc/${id}/clear_refs`, '5')
    return kilobytes(id, 'VmRSS')
  })
  await work()
  return Math.max(0, ...pages.map((id, place) => (kilobytes(id, 'VmHWM') - before[place]!) / 1024))
}

async function pageProcesses(context: BrowserContext): Promise<number[]> {
  if (process.platform !== 'linux') return []
  const session = await context.browser()?.newBrowserCDPSession()
  const { processInfo } = (await session?.send('SystemInfo.getProcessInfo')) ?? { processInfo: [] }
  return processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => id)
}

const kilobytes = (id: number, kind: 'VmHWM' | 'VmRSS') =>
  Number(new RegExp(`${kind}:\\s+(\\d+)`).exec(readFileSync(`/proc/${id}/status`, 'utf8'))?.[1] ?? 0)
