/*
 * Draws plot symbols on a test map by taps and drags, then checks what has been stored. Each test
 * calls `open` for a fresh map, files in memory and the two symbol packages that come with the
 * app. From there it arms a symbol, taps its points and submits through the editor, which shares
 * the map's session with the plot operations. Replacing the session's document with itself plays
 * the death of the page, after which the unfinished edit has to be resumed by its id.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { Action } from '../codes/Action'
import { EventConst } from '../codes/EventConst'
import { newMap } from '../document/newMap'
import { editorOf } from '../edit/Editor'
import { openTestMap } from '../edit/testMap'
import { wgs84 } from '../geometry/crs'
import { localPlane } from '../geometry/localPlane'
import { controlPoints } from '../plot/plotGeometry'
import { MapDrafts } from '../workspace/MapDrafts'
import { createEditingOperations } from './editing'
import { createPlotOperations } from './OPlot'

const packed = 'public/defaults/Data/Plotting/PlotLibData/Symbol'
const inbox = '/Quorvi/Import/Plotting/Fire'
/**
 * File and dataset are both named after the plan: Field gives Field_plotting and PlotEdit_Field,
 * and the tests with Hall further down follow the same pattern.
 */
const plans = { path: '/Quorvi/User/Customer/Data/Datasource/Field_plotting.pqb', dataset: 'PlotEdit_Field' }

async function open() {
  const map = await openTestMap([])
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  for (const name of ['Markers', 'Lines and areas'])
    await files.write(`${inbox}/Symbol/${name}.plot`, readFileSync(`${packed}/${name}.plot`))
  const plot = createPlotOperations(map.session, files)
  const ids = await plot.initPlotSymbolLibrary([
    `${inbox}/Symbol/Markers.plot`,
    `${inbox}/Symbol/Lines and areas.plot`,
  ])
  // Reads anew at each call. Ids that don't exist are left out, so a plan with a single symbol
  // gives a list of one.
  const stored = async () => map.session.data.features(plans, [1, 2, 3])
  return { map, files, plot, ids, editor: editorOf(map.session), stored }
}

test('a symbol takes its form from taps, and the next one is drawn with the same', async () => {
  const { map, plot, ids, editor, stored } = await open()
  await plot.setPlotSymbol(ids['Lines and areas'], 601)
  await map.tap([0, 0])
  // One point is too few for this symbol. The refused submit keeps it, and the next taps go on
  // from there.
  expect(await editor.submit()).toBe(false)
  await map.tap([0.002, 0.001], [0.004, 0], [0.005, 0])
  // Takes back only the last tap, [0.005, 0], so three of the four points are left to submit.
  await map.session.history.undo()
  expect(await editor.submit()).toBe(true)
  await map.tap([0, 0.003], [0.001, 0.003])
  // Armed again by whoever has heard of the submit: what was begun meanwhile goes on.
  await plot.setPlotSymbol(ids['Lines and areas'], 601)
  expect(await editor.submit()).toBe(true)
  await plot.setPlotSymbol(ids.Markers, 101)
  // A marker has a single point: the second tap moves it, and [0.002, 0.002] is what gets stored.
  await map.tap([0.001, 0.001], [0.002, 0.002])
  expect(await editor.submit()).toBe(true)

  const objects = await stored()
  expect(objects.map(({ geometry }) => controlPoints(geometry!))).toEqual([
    [
      [0, 0],
      [0.002, 0.001],
      [0.004, 0],
    ],
    [
      [0, 0.003],
      [0.001, 0.003],
    ],
    [[0.002, 0.002]],
  ])
  expect(objects.map(({ style }) => style?.plot?.code)).toEqual([601, 601, 101])
})

test('the plan of a map without a file keeps its name when another library is chosen', async () => {
  const { map, plot, editor } = await open()
  const library = [`${inbox}/Symbol/Markers.plot`]
  await plot.initPlotSymbolLibrary(library, true, 'Drill', true)
  // Names no plan this time, so Drill has to come from the call before.
  const { Markers } = await plot.initPlotSymbolLibrary(library)
  await plot.setPlotSymbol(Markers!, 101)
  await map.tap([0, 0])
  expect(await editor.submit()).toBe(true)
  expect(map.session.datasources.has('Drill_plotting')).toBe(true)
})

test('a symbol takes no more points than it knows what to do with: the last one moves', async () => {
  const { map, plot, ids, editor, stored } = await open()
  await plot.setPlotSymbol(ids['Lines and areas'], 807)
  // This symbol holds two points. The third tap therefore puts [0.003, 0] in the place of [0.002,
  // 0] instead of adding to them.
  await map.tap([0, 0], [0.002, 0], [0.003, 0])
  await editor.submit()
  expect((await stored()).map(({ geometry }) => controlPoints(geometry!))).toEqual([
    [
      [0, 0],
      [0.003, 0],
    ],
  ])
})

test('a symbol is touched anywhere on its form, bent by a control point and taken along by the rest', async () => {
  const { map, plot, ids, editor, stored } = await open()
  await plot.setPlotSymbol(ids['Lines and areas'], 705)
  await map.tap([0, 0], [0.01, 0])
  await editor.submit()
  const touched: object[] = []
  map.session.events.on(EventConst.MAP_GEOMETRY_SELECTED, (event) => touched.push(event))
  await editor.setAction(Action.SELECT)
  // Lies 0.007 from the centre, within the symbol's reach of 0.01 but away from both control
  // points, so a hit here can't come from touching one of them.
  await map.tap([0, 0.007])
  expect(touched).toMatchObject([{ id: 1, geometryType: 3000 }])

  await editor.setAction(Action.VERTEXEDIT)
  await map.drag([0.01, 0], [0.008, 0])
  // Begins on no control point, so the whole symbol moves by 0.001 to the east. The drag before
  // had brought the edge to 0.008; now the centre is at 0.001 and the edge at 0.009.
  await map.drag([0, 0.006], [0.001, 0.006])
  await editor.submit()
  const [{ geometry }] = await stored()
  const [center, edge] = controlPoints(geometry!)
  expect([...center, ...edge].map((value) => Number(value.toFixed(6)))).toEqual([0.001, 0, 0.009, 0])
  // The outline has come along: that is where the map looks for it.
  const { bounds } = await map.session.data.dataset(plans)
  // The centre is still at height 0 and the radius is 0.008, which gives the top. Bounds left over
  // from the first drawing would say 0.01.
  expect(bounds!.top).toBeCloseTo(0.008, 4)
})

test('on a plan that lies nowhere on the earth, and half drawn when the page dies', async () => {
  const { map, files, plot, ids, editor } = await open()
  map.session.replace({ ...newMap('Hall'), crs: localPlane([0, 0]) })
  const editing = createEditingOperations(map.session, files)
  await plot.setPlotSymbol(ids['Lines and areas'], 601)
  await map.tap([0, 0], [0.004, 0])
  await editor.submit()
  await map.tap([0, 0.002], [0.004, 0.003])

  // Drops the drawing in progress as a dying page would, with two points tapped and nothing
  // submitted. What comes back can only have been kept outside the editor.
  map.session.replace(map.session.document)
  const [edit] = await editing.getUnfinishedEdits()
  await editing.resumeEdit(edit!.id)
  await map.tap([0.006, 0.002])
  expect(await editor.submit()).toBe(true)
  const hall = { path: '/Quorvi/User/Customer/Data/Datasource/Hall_plotting.pqb', dataset: 'PlotEdit_Hall' }
  const [, drawn] = await map.session.data.features(hall, [1, 2])
  // Nobody arms the symbol again after the page's death, so its code has to come back with the
  // resumed edit, just as its first two points do.
  expect(drawn!.style?.plot?.code).toBe(601)
  expect(controlPoints(drawn!.geometry!)).toEqual([
    [0, 0.002],
    [0.004, 0.003],
    [0.006, 0.002],
  ])
})

test("a map's first symbol outlives the page, half drawn or on its way into the layer that it makes", async () => {
  const { map, files, plot, ids, editor, stored } = await open()
  const editing = createEditingOperations(map.session, files)
  const app = { onChange: () => () => {} }
  new MapDrafts(map.session, files, app, memoryKeyValueStore()).keepFor('MAP_PLOTTING')
  await plot.setPlotSymbol(ids['Lines and areas'], 601)
  await map.tap([0, 0], [0.004, 0])
  const { data } = map.session
  const { apply } = data
  const kept: boolean[] = []
  // Looks into the files before the change is carried out. Both the edit and the draft of the map
  // must name the new dataset by then, or a page that died during `apply` would leave a symbol
  // without its layer.
  data.apply = async (...changes) => {
    for (const folder of ['Edits', 'Drafts']) {
      const [file] = await files.list(`${map.session.account}/Data/${folder}`)
      kept.push((await files.readText(file!.path)).includes(plans.dataset))
    }
    // `apply` was taken off its object, so it needs `data` handed back as its `this`.
    return apply.apply(data, changes)
  }
  expect(await editor.submit()).toBe(true)
  // Two entries in `kept`, one for each folder, also mean that the submit called `apply` just
  // once.
  expect([kept, await stored()]).toMatchObject([[true, true], [{ id: 1 }]])

  map.session.replace({ ...newMap('Hall'), crs: wgs84 })
  // The submitted symbol has left nothing to resume, so the edit found further down is the one
  // begun on Hall.
  expect(await editing.getUnfinishedEdits()).toEqual([])
  await plot.setPlotSymbol(ids['Lines and areas'], 601)
  await map.tap([0, 0])
  map.session.replace(map.session.document)
  const [edit] = await editing.getUnfinishedEdits()
  await editing.resumeEdit(edit!.id)
  await map.tap([0.004, 0])
  expect(await editor.submit()).toBe(true)
  // One layer and no more: resuming the edit and submitting it must not make the plan's layer
  // twice.
  expect(map.session.document?.layers.map(({ name }) => name)).toEqual(['PlotEdit_Hall@Hall_plotting'])
})

// Three kinds of damage: JSON that is whole but holds no library, a library in which one shape has
// an unknown name, and JSON that breaks off after 9000 characters.
test.each([
  ['no library at all', '{"format":"quorvi-symbols"}'],
  [
    'a shape that nobody can draw',
    readFileSync(`${packed}/Lines and areas.plot`, 'utf8').replace('"attack"', '"attac"'),
  ],
  ['half a file', readFileSync(`${packed}/Markers.plot`, 'utf8').slice(0, 9000)],
])('a package with %s is refused and changes nothing', async (_, content) => {
  const { files, plot } = await open()
  const account = '/Quorvi/User/Customer/Data/Plotting'
  // The sound package goes in first, so that there is something the refused one could spoil. The
  // bad file then joins two good ones in the same folder, and it alone has to make the whole
  // import fail.
  expect(await plot.importPlotLibData(inbox)).toBe(true)
  await files.write(`${inbox}/Symbol/Third.plot`, content)
  await expect(plot.importPlotLibData(inbox)).rejects.toMatchObject({ name: 'Damaged' })
  expect((await files.list(account)).map(({ name }) => name)).toEqual(['Fire'])
})
