/*
 * Checks that TOOLBAR_HEIGHT is worked out at each reading: one import gives different heights
 * once the stubbed window has changed.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ConstToolType } from './ConstToolType'

afterEach(() => vi.unstubAllGlobals())

test('heights follow the window', () => {
  vi.stubGlobal('document', {})
  const heightIn = (innerWidth: number, innerHeight: number) => {
    vi.stubGlobal('window', { innerWidth, innerHeight })
    return ConstToolType.TOOLBAR_HEIGHT[2]
  }
  expect(heightIn(360, 640)).toBeLessThan(heightIn(1280, 800))
})
