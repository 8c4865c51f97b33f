/*
 * Checks through a mocked bubble pane that `tellMissingData` gives a title once, even when two
 * missing entries share it.
 */
import { expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import type { BubblePaneHandle } from '@/components/Pop/BubblePane'
import { GLOBAL } from '@/utils/GLOBAL'
import { tellMissingData } from './openMapData'

test('what a map lacks twice under one name is named once', async () => {
  GLOBAL.language = 'EN'
  const addBubble = vi.fn()
  GLOBAL.bubblePane = { addBubble } as unknown as BubblePaneHandle
  // The entries differ only in their alias, which the title of a missing field leaves out: both
  // become "Depth (Old wells)".
  const missing = ['North', 'South'].map((alias) => ({
    alias,
    dataset: 'Wells',
    field: 'Depth',
    caption: 'Old wells',
  }))
  fakeService('OMap', { getMapInfo: () => ({ missing }) })
  await tellMissingData()
  expect(addBubble.mock.calls[0]![0].names).toEqual(['Depth (Old wells)'])
})
