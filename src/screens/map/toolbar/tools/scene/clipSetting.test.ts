/*
 * Checks the arithmetic of the box values and the way changes are passed on to a scene that
 * answers late.
 */
import { expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { clipSetting, rounded, within } from './clipSetting'

const box = { X: 116.3831234, Y: 39.9, Z: 45.06, zRot: 12.6, length: 20.4, width: 10, height: 50 }

test('a box reads in round numbers and stays within its limits', () => {
  expect(rounded(box)).toEqual({
    X: 116.383123,
    Y: 39.9,
    Z: 45.1,
    zRot: 13,
    length: 20,
    width: 10,
    height: 50,
  })
  // X stops at 360, Z at 0 and height at 1. Height has no upper limit, and six decimals drop what
  // binary addition may leave behind.
  expect([
    within('X', 360.1),
    within('Z', -0.05),
    within('height', 0.9),
    within('height', 50.1 + 0.1),
  ]).toEqual([360, 0, 1, 50.2])
})

test('a slow scene shows the latest box and no other, and is whole after the end', async () => {
  // Each call of the fake scene puts its own resolver here, so the test decides when a cut is
  // finished.
  let answer = () => {}
  const calls = fakeService('OScene', {
    clipByBox: () => new Promise<void>((resolve) => (answer = resolve)),
  })
  clipSetting.begin({ ...box, clipInner: true, layers: [] })
  // 51 goes out at once. While it is pending, 52 is overwritten by 53, which goes out after the
  // first answer.
  for (const height of [51, 52, 53]) clipSetting.change({ height })
  await new Promise((resolve) => setTimeout(resolve))
  answer()
  await new Promise((resolve) => setTimeout(resolve))
  const isEnded = clipSetting.end()
  // end() waits for the cut with 53 before it clears the scene, so without this answer the test
  // would hang.
  answer()
  await isEnded
  expect(calls.map(([name, setting]) => [name, (setting as typeof box)?.height])).toEqual([
    ['clipByBox', 51],
    ['clipByBox', 53],
    ['clipSenceClear', undefined],
  ])
})
