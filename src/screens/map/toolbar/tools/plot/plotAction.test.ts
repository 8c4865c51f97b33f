/*
 * Runs plotAction against faked engine services and files kept in memory. One test switches plot
 * libraries, first to a good one and then to a damaged one; the other picks a symbol and looks at
 * what the strip says. Each test sets its own toolbar parameters before it calls an action.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { store } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { Toast } from '@/utils/toast'
import { presentWork } from '../../../strip/presentWork'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { plotAction } from './plotAction'

const folder = '/Quorvi/User/anna/Data/Plotting'

beforeAll(async () => {
  const device = new DeviceFiles(memoryStore(100_000))
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  // The first library has a symbol file and an icon, the second only a symbol file. The files can
  // be empty because the engine that would load them is faked.
  for (const file of ['Fire/Symbol/A.plot', 'Fire/SymbolIcon/A/101.png', 'Broken/Symbol/B.plot'])
    await FileTools.writeFile(`${folder}/${file}`, '')
})

test('a plot library takes the place of the last one, and a damaged one leaves that there', async () => {
  // The failure is wanted here, so its messages are kept out of the test's output.
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  fakeService('OPlot', {
    initPlotSymbolLibrary([path]: string[]) {
      if (path?.includes('Broken')) throw new Error('damaged')
      return { A: 30 }
    },
  })
  const said = vi.spyOn(Toast, 'show').mockReturnValue()
  const [setToolbarVisible, setContainerLoading] = [vi.fn(), vi.fn()]
  ToolbarDispatcher.setParams({ setToolbarVisible, setContainerLoading })
  // The order matters: the good library must be in place before the damaged one can show that it
  // leaves it there.
  for (const name of ['Fire', 'Broken']) await plotAction.changePlotLib({ path: `${folder}/${name}` })

  expect(said.mock.calls).toEqual([['Switch Successfully'], ['Failed to change the plot library']])
  // The icon 101 belongs to the first library and is still listed after the second one failed.
  expect(store.getState().template.currentPlotList.map(({ name }) => name)).toEqual(['101'])
  // One call for two switches: only a success closes the bar, while the loading sign ends in both
  // cases.
  expect(setToolbarVisible.mock.calls).toEqual([[false]])
  expect(setContainerLoading).toHaveBeenLastCalledWith(false)
})

test('whoever draws a plot symbol hears where it goes, and the strip knows how that comes into view', async () => {
  // The faked plot layer and the faked layer list share this path, so the layer can be found again
  // and named by its caption.
  const path = 'PlotEdit_Drill@Drill_plotting'
  fakeService('OPlot', { showPlotLayer: () => path })
  fakeService('OMap', {
    getLayersByType: () => [{ path, name: path, caption: 'Attack', datasetName: 'PlotEdit_Drill' }],
  })
  ToolbarDispatcher.setParams({ setToolbarVisible: vi.fn() })
  await plotAction.showCollection(7, { libId: 1, symbolCode: 601 })
  expect(presentWork.now()).toMatchObject({ bar: 7, layer: 'Attack', path })
})
