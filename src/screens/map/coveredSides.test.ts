/*
 * Puts an open tool into GLOBAL.toolBox and checks that `coveredSides` counts it only while it
 * doesn't dim the map.
 */
import { expect, test } from 'vitest'
import { GLOBAL } from '@/utils/GLOBAL'
import { coveredSides } from './coveredSides'
import type { ToolBarShell } from './toolbar/ToolBarShell'

const across = { orientation: 'LANDSCAPE', width: 1280, height: 800 } as Parameters<typeof coveredSides>[0]

test('first data come into the middle of what the panel leaves free that they were chosen from', () => {
  // Read before a tool is set, as the measure for the dimmed case.
  const free = coveredSides(across)
  const state = { isShow: true, boxHeight: 370, buttons: [] }
  const open = (isDimmed: boolean) => {
    GLOBAL.toolBox = { state, isDimmed } as unknown as ToolBarShell
    return coveredSides(across)
  }
  expect(open(true)).toEqual(free)
  // Landscape takes the larger of `barWidth()` and the tool's 370.
  expect(open(false).right).toBe(370)
})
