/*
 * Puts besideTool's answer through menuPlace on a landscape and a portrait screen, and expects a
 * menu that keeps clear of the map's middle.
 */
import { expect, test } from 'vitest'
import { menuPlace } from '@/components/Pop/menuPlace'
import { besideTool } from './besideTool'

test.each([
  ['LANDSCAPE', 1280, 800],
  ['PORTRAIT', 800, 1280],
])('a question about a drawing leaves the middle of the map free: %s', (orientation, width, height) => {
  const toolbar = 170
  const point = besideTool({ orientation, width, height }, toolbar)
  const place = menuPlace({ screen: { width, height }, width: 220, height: 138, gap: 20 }, point)
  // Landscape: 640 - 170 / 2 = 555, the middle of what the toolbar leaves. Portrait: 400 - 400 =
  // 0.
  expect(place.left).toBeGreaterThan(width / 2 - (orientation === 'LANDSCAPE' ? toolbar : width) / 2)
  expect(place.top).toBeGreaterThan(height / 2)
})
