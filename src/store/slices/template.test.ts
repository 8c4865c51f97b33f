/*
 * Runs the template thunks against a real store, with files in memory and a faked engine. The
 * files are written once and shared, while each test gets a new store, so nothing chosen or loaded
 * carries over. The tests follow a template from file to choice, then the failures, a plot library
 * and the import of a workspace.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { FileTools } from '@/utils/FileTools'
import { createAppStore } from '../createAppStore'
import { getSymbolPlots, getSymbolTemplates, importWorkspace, setCurrentTemplateInfo } from './template'

const folder = '/Quorvi/User/anna/Data/Template'
/**
 * One group with two kinds. The escaped ampersand checks that attributes are decoded, and only the
 * first kind has a field.
 */
const trees = `<?xml version="1.0"?><featureSymbol><template>
  <feature code="1" name="Trees" type="Unknown" datasetName="">
    <feature code="11" name="Oak &amp; co" type="POINT" datasetName="Oak">
      <fields><field name="height" type="DOUBLE"/></fields>
    </feature>
    <feature code="12" name="Beech" type="POINT" datasetName="Beech"/>
  </feature>
</template></featureSymbol>`

let store: ReturnType<typeof createAppStore>['store']
const state = () => store.getState().template
beforeAll(async () => {
  const device = new DeviceFiles(memoryStore(100_000))
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  await FileTools.writeFile(`${folder}/Trees/Trees.xml`, trees)
  await FileTools.writeFile(`${folder}/Broken.xml`, '<featureSymbol')
  // B has an icon but no library in Symbol, and C keeps its icon in a subfolder, which becomes a
  // group in the tree.
  for (const file of [
    'Symbol/A.lib',
    'SymbolIcon/A/x.png',
    'SymbolIcon/B/y.png',
    'SymbolIcon/C/Arrows/z.png',
  ])
    await FileTools.writeFile(`${folder}/Plot/${file}`, '')
})
beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  store = createAppStore().store
})

test('a template gives its kinds, and another one empties the recent ones', async () => {
  await store.dispatch(getSymbolTemplates({ path: `${folder}/Trees/` }))
  const [oak, beech] = state().currentTemplateList
  expect([oak?.name, beech?.name]).toEqual(['Oak & co', 'Beech'])
  await store.dispatch(setCurrentTemplateInfo({ ...oak, layerPath: 'Oak@Forest' }))
  // The name is missing because the choice takes attributes from `$`, which a listed kind doesn't
  // have; each field is reduced to its attributes.
  expect(state().currentTemplateInfo).toEqual({
    layerPath: 'Oak@Forest',
    field: [{ name: 'height', type: 'DOUBLE' }],
  })
  // With the oak, 22 kinds are picked. The limit of 20 leaves codes 121 down to 102, so the oak
  // and 101 drop out.
  for (let code = 101; code <= 121; code++)
    await store.dispatch(setCurrentTemplateInfo({ code: String(code), field: [] }))
  expect(state().latestTemplateSymbols.map(({ code }) => Number(code))).toEqual(
    [...Array(20)].map((_, i) => 121 - i),
  )

  // The same file under another path counts as another template, though its tree is equal.
  await store.dispatch(getSymbolTemplates({ path: `${folder}/Trees/Trees.xml` }))
  expect(state().latestTemplateSymbols).toEqual([])
})

// A file that can't be parsed, one that doesn't exist, and a folder without XML.
test.each([['Broken.xml'], ['Missing.xml'], ['Plot/']])(
  'whoever waits for %s hears of its end',
  async (file) => {
    const done = vi.fn()
    await store.dispatch(getSymbolTemplates({ path: `${folder}/${file}` }, done))
    expect(done).toHaveBeenCalledOnce()
    expect(state().template.symbols).toEqual([])
  },
)

test('a plot library shows the symbols that the engine has loaded', async () => {
  fakeService('OPlot', { initPlotSymbolLibrary: () => ({ C: 31, A: 30 }) })
  await store.dispatch(getSymbolPlots({ path: `${folder}/Plot`, isFirst: true }))
  const { template, plotLibIds, plotLibPaths } = state()
  // The engine gave no id for B, so B has no node, yet C keeps the code 3.
  expect(template.symbols?.map(({ $ }) => [$.name, $.code])).toEqual([
    ['A', '1'],
    ['C', '3'],
  ])
  expect(template.symbols?.[1]?.feature?.[0]?.feature?.[0]?.$).toMatchObject({ name: 'z', code: '31' })
  // The ids keep the order of the engine's answer, not that of the tree.
  expect(plotLibIds).toEqual([31, 30])
  expect(plotLibPaths.map(({ title }) => title)).toEqual(['Plot', 'Trees'])
})

test('a template workspace is known by its last ending, and the open map stays', async () => {
  fakeService('ODatasource')
  const calls = fakeService('OMap', { importWorkspaceInfo: () => ['Roads'] })
  const request = { path: '/Quorvi/Import/road.v2.oxwu', module: 'Collection' }
  expect(await store.dispatch(importWorkspace(request))).toEqual({ mapsInfo: ['Roads'] })
  // Type 8 comes from "oxwu", not from "v2". The final `true` is added by OMap, as importWorkspace
  // passes two arguments.
  expect(calls).toEqual([['importWorkspaceInfo', { server: request.path, type: 8 }, 'Collection', true]])
})
