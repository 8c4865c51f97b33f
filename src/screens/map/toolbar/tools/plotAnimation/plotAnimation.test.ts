/*
 * Checks with a faked engine that starting the tool shows the hidden PlotEdit_Drill layer only
 * when no plot layer is visible.
 */
import { expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { plotAnimationModule } from './index'

test.each([
  ['are shown while all are hidden', [false, false], ['PlotEdit_Drill']],
  ['stay as they are while some can be seen', [false, true], []],
])('plot symbols that could play %s', async (_, visible, expected) => {
  const shown: string[] = []
  fakeService('OMap', {
    // Visibility goes by position: [false, true] hides PlotEdit_Drill and shows PlotEdit_Old.
    getLayersByType: () =>
      ['PlotEdit_Drill', 'PlotEdit_Old'].map((name, n) => ({ name, path: name, isVisible: visible[n] })),
    showLayer: (path: string) => void shown.push(path),
    setAction: () => true,
  })
  fakeService('OPlot', { getAnimationNodeList: () => [{}] })
  await plotAnimationModule().action()
  expect(shown).toEqual(expected)
})
