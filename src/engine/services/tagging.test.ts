/*
 * Runs the tagging operations on a test map and checks what ends up in the data and among the
 * layers. `open` gives a map whose account has a default dataset of marks, and `stored` reads
 * objects back by id; ids count up from 1 in the order of writing. Taps and drags of the test map
 * take map coordinates, while the operations that write a text or a point take screen positions.
 * On this map the screen point 200, 200 lies at 0, 0, and 100 pixels to the right of it make 0.01.
 */
import { expect, test } from 'vitest'
import { Action } from '../codes/Action'
import { FieldType } from '../codes/FieldType'
import { TextAlignment } from '../codes/TextAlignment'
import { editorOf } from '../edit/Editor'
import { DatasetType, openTestMap, type TestMap } from '../edit/testMap'
import { localPlane } from '../geometry/localPlane'
import { createEditingOperations } from './editing'
import { createOCartography } from './OCartography'
import { createTaggingOperations } from './tagging'

const path = '/Quorvi/User/Customer/Data/Label/Label_anna#.pqb'
const layerPath = 'Default_Tagging@Label_anna#'

/**
 * Besides making the dataset, `newTaggingDataset` shows its layer and makes it the editor's
 * target, so what is drawn next lands there without a call of `setTaggingGrid`.
 */
const open = async () => {
  const map = await openTestMap([])
  const marks = createTaggingOperations(map.session)
  await marks.openTaggingDataset('anna')
  if (!(await marks.hasDefaultTagging('anna'))) await marks.newTaggingDataset('Default_Tagging', 'anna')
  return { map, marks }
}
const stored = (map: TestMap, ...ids: number[]) =>
  map.session.data.features({ path, dataset: 'Default_Tagging' }, ids)

test('the marks of an account are made once, shown once and no change of the map', async () => {
  const { map, marks } = await open()
  await marks.openTaggingDataset('anna')
  expect(map.session.modified).toBe(false)
  expect(await marks.getTaggingLayers('anna')).toMatchObject([{ path: layerPath, type: 149 }])
  // The name is taken, so it gets the first free number. With `false` the layer's name is put
  // together but nothing is shown: the map still counts one layer, while the file lists two
  // datasets.
  expect(await marks.newTaggingDataset('Default_Tagging', 'anna', false, 'tour')).toEqual({
    datasetName: 'Default_Tagging_1',
    layerName: 'Default_Tagging_1@Label_anna#',
  })
  expect(await marks.getTaggingLayerCount('anna')).toBe(1)
  expect(await marks.getCurrentTaggingLayer('anna')).toMatchObject({ path: layerPath })
  expect(await marks.getZOVNameOfLabel(path)).toMatchObject([
    { name: 'Default_Tagging' },
    { name: 'Default_Tagging_1' },
  ])
})

test('a point, a region and a text each keep a look of their own', async () => {
  const { map, marks } = await open()
  const editor = editorOf(map.session)
  await marks.setTaggingGrid('Default_Tagging', 'anna')
  await editor.setAction(Action.CREATEPOINT)
  await map.tap([0, 0])
  await editor.submit()
  await editor.setAction(Action.CREATEPOLYGON)
  await map.tap([0, 0], [0.001, 0], [0, 0.001])
  await editor.submit()
  // Third object of the dataset after the point and the region, hence id 3 below.
  expect(await marks.addTextRecordset('Label_anna#', 'Default_Tagging', 'Well 3', 300, 200)).toBe(true)

  await marks.setTaggingMarkerSize(12, layerPath, 1)
  await marks.setTaggingSymbolID(7, layerPath, 1)
  await marks.setTaggingFillForeColor('NULL', layerPath, 2)
  // The operation takes transparency in percent, the data holds opacity: 25 is stored as 0.75, and
  // the getter answers 25 again.
  await marks.setTaggingAlpha(25, layerPath, 2)
  await marks.setTaggingTextColor('#FF0000', layerPath, 3)
  await marks.setTaggingTextAngle(45, layerPath, 3)
  // Faces of a font are toggles. BOLD is sent once and ends as true; ITALIC is sent twice and ends
  // as false.
  await marks.setTaggingTextFont('BOLD', layerPath, 3)
  await marks.setTaggingTextFont('ITALIC', layerPath, 3)
  await marks.setTaggingTextFont('ITALIC', layerPath, 3)
  await createOCartography(map.session).setTextFontPosition(TextAlignment.MIDDLECENTER, layerPath, 3)
  expect(await stored(map, 1, 2, 3)).toMatchObject([
    { style: { marker: { size: 12, symbol: 7 } } },
    { style: { fill: { color: null, opacity: 0.75 } } },
    {
      text: 'Well 3',
      geometry: { type: 'Point' },
      style: { text: { color: '#FF0000', angle: 45, bold: true, italic: false, alignment: 4 } },
    },
  ])
  expect([await marks.getTaggingMarkerSize(layerPath, 1), await marks.getTaggingAlpha(layerPath, 2)]).toEqual(
    [12, 25],
  )

  // Each change of a look is a step of its own in the history. The first undo takes back the
  // alignment, the second the later ITALIC, which leaves the text italic.
  await map.session.history.undo()
  await map.session.history.undo()
  expect(await stored(map, 3)).toMatchObject([{ style: { text: { italic: true } } }])
  await expect(marks.setTaggingMarkerSize(Number.NaN, layerPath, 1)).rejects.toThrow('no number')
  await expect(marks.setTaggingMarkerColor('red', layerPath, 1)).rejects.toThrow('no colour')
})

test('a plan that nobody has placed has marks of its own, in its numbers, which other maps leave alone', async () => {
  const { map, marks } = await open()
  const { session } = map
  const earth = session.document!
  session.change((document) => ({ ...document, crs: localPlane([300, 200]) }))
  // The dataset made by `open` is still in the file, but it lies on the earth and so doesn't fit a
  // plan. Its name stays taken all the same, which is why the new one ends in _1.
  expect(await marks.hasDefaultTagging('anna')).toBe(false)
  await marks.newTaggingDataset('Default_Tagging', 'anna')
  const layer = await marks.getCurrentTaggingLayer('anna')
  expect(layer).toMatchObject({ datasetName: 'Default_Tagging_1' })
  await editorOf(session).setAction(Action.CREATEPOINT)
  await map.tap([300, 200])
  await editorOf(session).submit()
  const [mark] = await session.data.features({ path, dataset: 'Default_Tagging_1' }, [1])
  expect(mark.geometry?.coordinates).toEqual([300, 200])
  // Aims at the marks on the earth while the plan is open. The plan has no known place there, so
  // the commit has to fail.
  await marks.setTaggingGrid('Default_Tagging', 'anna')
  await editorOf(session).setAction(Action.CREATEPOINT)
  await map.tap([300, 200])
  await expect(editorOf(session).submit()).rejects.toMatchObject({ name: 'Unplaced' })

  // Back on the earth with no layers, opening shows the marks with a place on it and leaves out
  // those of the plan.
  session.replace({ ...earth, layers: [] })
  await marks.openTaggingDataset('anna')
  expect(await marks.getTaggingLayers('anna')).toMatchObject([{ path: layerPath }])
})

test('objects of an ordinary layer have no look of their own, and nobody is told otherwise', async () => {
  const point = { type: 'Point' as const, coordinates: [0, 0] }
  const { session } = await openTestMap([{ name: 'Trees', type: DatasetType.POINT, objects: [point] }])
  expect(await createTaggingOperations(session).setTaggingMarkerSize(9, 'Trees@Field', 1)).toBe(false)
})

test('an object with values is written where the screen was touched, but no point among lines', async () => {
  const kind = { name: 'Kind', caption: 'Kind', type: FieldType.TEXT, length: 0 }
  const fields = [{ ...kind, required: false, system: false, defaultValue: null }]
  const map = await openTestMap([
    { name: 'Trees', type: DatasetType.POINT, fields },
    { name: 'Roads', type: DatasetType.LINE, fields },
  ])
  const marks = createTaggingOperations(map.session)
  expect(await marks.addRecordset('Field', 'Trees', { Kind: 'Oak' }, 300, 200)).toBe(true)
  expect(await map.objects('Trees')).toMatchObject([
    { geometry: { type: 'Point', coordinates: [0.01, 0] }, values: { Kind: 'Oak' } },
  ])
  // The dataset of lines can't take the point that `addRecordset` makes of the touched position.
  await expect(marks.addRecordset('Field', 'Roads', { Kind: 'Lane' }, 300, 200)).rejects.toThrow()
})

test('a mark that is moved and restyled before the commit keeps both', async () => {
  const { map, marks } = await open()
  const editing = createEditingOperations(map.session)
  await marks.addTextRecordset('Label_anna#', 'Default_Tagging', 'Gate', 200, 200)
  await editing.appointEditGeometry(1, layerPath)
  await editing.setAction(Action.MOVE_GEOMETRY)
  await map.drag([0, 0], [0.004, 0.002])
  // The move is still uncommitted here. The new colour has to reach the object in the editor, as
  // the overlay shows, or `submit` would write the moved mark with its old look.
  await marks.setTaggingTextColor('#00FF00', layerPath, 1)
  expect(map.overlays.get('edit')).toMatchObject([{ text: 'Gate', style: { text: { color: '#00FF00' } } }])
  await editing.submit()
  expect(await stored(map, 1)).toMatchObject([
    { text: 'Gate', geometry: { coordinates: [0.004, 0.002] }, style: { text: { color: '#00FF00' } } },
  ])
})
