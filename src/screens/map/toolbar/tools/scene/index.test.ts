/*
 * Checks that the table of scene tools has one entry fewer on iOS, where the box clip is left out.
 */
import { afterEach, expect, test } from 'vitest'
import { platform } from '@/platform/platform'
import { tool3DModule } from '.'

const { os } = platform
afterEach(() => {
  platform.os = os
})

test.each([
  ['android', 5],
  ['ios', 4],
] as const)('on %s the scene has %i tools', async (os, count) => {
  platform.os = os
  const { data } = await tool3DModule().getData!('MAP3D_TOOL')
  expect(data).toHaveLength(count)
})
