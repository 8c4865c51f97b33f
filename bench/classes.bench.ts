/*
 * Holds two costs of themed layers to limits, using the functions that classesPage.ts puts on the
 * window as `page`. Painting eleven classes may take at most 1.2 times as long as painting one
 * look.
 */
import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import type { ClassesPage } from './classesPage'
import { note, test } from './measure'

declare const page: ClassesPage

test('a themed layer beside a plain one', async ({ context }) => {
  const tab = await openScript(context, '../../bench/classesPage.ts')
  const times: [name: string, plain: number, themed: number][] = []
  for (const [name, kind, count] of [
    ['130,000 points', 'points', 130_000],
    ['10,000 regions', 'regions', 10_000],
  ] as const) {
    await tab.evaluate(([...what]) => page.fill(...what), [name, kind, count] as const)
    const { plain, themed } = await tab.evaluate((which) => page.paint(which), name)
    note(`${name} in one look (ms)`, plain)
    note(`${name} in eleven classes (ms)`, themed)
    times.push([name, plain, themed])
  }
  // Compared only after the loop, so that the figures of both datasets are noted even if the first
  // is too slow.
  for (const [name, plain, themed] of times) expect(themed, name).toBeLessThanOrEqual(1.2 * plain)
})

test('class breaks of a million values', async ({ context }) => {
  const tab = await openScript(context, '../../bench/classesPage.ts')
  await tab.evaluate(() => page.fill('Million', 'points', 1_000_000))
  const { read, divide } = await tab.evaluate(() => page.classes('Million'))
  note('a million values read (ms)', read)
  note('and divided into classes, slowest method (ms)', Math.max(...divide))
  // In other words, the slowest method may take no longer than reading the values did.
  expect(read + Math.max(...divide)).toBeLessThanOrEqual(2 * read)
})
