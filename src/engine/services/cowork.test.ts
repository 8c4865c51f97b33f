/*
 * Plays out shared editing between members as separate test maps in one process, each with its own
 * session and cowork operations. What one member's getUserAddGeometry or getUserEditGeometry
 * returns is passed through JSON and handed to the other's add, update or compare operations, and
 * the datasets are then read back. Members recognise an object by layer path, number and owner,
 * while the row number in each dataset stays local. An object must be drawn while watching is on
 * before it can be asked for. The last tests turn to members' tracks, which are read from the
 * overlays of the view.
 */
import { expect, test, vi } from 'vitest'
import { Action } from '../codes/Action'
import { EventConst } from '../codes/EventConst'
import { collectionLayer } from '../collect/collectionTarget'
import type { Feature } from '../data/types'
import { newLayer } from '../document/newLayer'
import { editorOf } from '../edit/Editor'
import { DatasetType, fieldPath, openTestMap, type TestDataset } from '../edit/testMap'
import { transformer, wgs84 } from '../geometry/crs'
import type { CoordinateSystem, Geometry } from '../geometry/types'
import { createCoworkOperations, type StoredObject } from './cowork'
import { createTaggingOperations } from './tagging'

/**
 * Its coordinates are in metres, so a point passed on in degrees without conversion would land
 * visibly elsewhere.
 */
const utm: CoordinateSystem = {
  name: 'WGS 84 / UTM zone 31N',
  code: 32631,
  definition: '+proj=utm +zone=31 +datum=WGS84 +units=m +no_defs',
}
const wells = 'Wells@Field'

/** One member's device with a copy of the map. */
async function member(name: string, datasets: TestDataset[]) {
  // Each member opens a map of its own, so an object gets from one to another only when a test
  // passes it on.
  const map = await openTestMap(datasets)
  const cowork = createCoworkOperations(map.session)
  // Watching has to start before anything is drawn: until then stored objects are neither
  // announced nor queued, and getUserAddGeometry would throw.
  await cowork.watchStoredGeometry(true)
  const stored: StoredObject[] = []
  map.session.events.on(EventConst.USER_GEOMETRY_STORED, (event) => void stored.push(event))
  const editor = editorOf(map.session)
  return {
    ...map,
    name,
    cowork,
    stored,
    editor,
    async draw(x: number, y: number) {
      editor.target = wells
      await editor.setAction(Action.CREATEPOINT)
      await map.tap([x, y])
      // Deliberately not awaited. getUserAddGeometry first awaits the editor's hasUnsaved, so it
      // must also find an object that is still on its way into the dataset.
      void editor.submit()
      return cowork.getUserAddGeometry(wells, name)
    },
  }
}
const points = (crs = wgs84, objects: TestDataset['objects'] = []): TestDataset[] => [
  { name: 'Wells', type: DatasetType.POINT, crs, objects },
]
/**
 * Rounds to a millionth of a degree, about 0.1 m at the equator, because converting to another
 * system and back leaves tiny differences.
 */
const places = (features: Feature[]) =>
  features.map(({ geometry }) =>
    (geometry!.coordinates as number[]).map((each) => Math.round(each * 1e6) / 1e6),
  )
/** What a letter makes of it. */
const sent = <T>(value: T): T => JSON.parse(JSON.stringify(value))

test.each([
  ['the same system', wgs84],
  ['another system', utm],
])('what one member draws and moves lies once, and in the right place, on a map in %s', async (_, crs) => {
  const ann = await member('ann', points())
  // The map of the second member alone varies in its system. The apostrophe in the name matters
  // further down, where it is used as an owner to search by.
  const bo = await member("bo'", points(crs))
  const { geoID, geoType, geometry } = sent(await ann.draw(0.001, 0.002))
  expect(geoType).toBe(1)
  // Asking for the object also wrote its shared number and owner into Ann's own row, so that she
  // finds it again when somebody sends it back.
  expect(await ann.objects('Wells')).toMatchObject([{ values: { geoID, userID: 'ann' } }])
  expect(await bo.cowork.isUserGeometryExist(wells, geoID, 'ann')).toBe(false)
  // The first turn adds a row. The second finds it by number and owner and only replaces its
  // shape, so a letter that arrives twice does no harm.
  for (let turn = 0; turn < 2; turn++)
    expect(await bo.cowork.addUserGeometry(wells, geoID, 'ann', geometry, 1)).toBe(true)
  expect(await bo.cowork.isUserGeometryLike(wells, geoID, 'ann', geometry)).toBe(true)

  // He moves what she drew, and she gets it back.
  const [theirs] = await bo.objects('Wells')
  expect(theirs.values).toEqual({ geoID, userID: 'ann' })
  // This call takes the row number in Bo's dataset, not the shared geoID. Only the description of
  // the coordinate system is used from the answer, as the shape is replaced below.
  const system = sent(await bo.cowork.getUserEditGeometry(wells, theirs.id))
  // Gives the new place in the numbers of Bo's map: metres for UTM, and the plain degrees where
  // there is nothing to transform.
  const coordinates = transformer(wgs84, crs)?.([0.003, 0.004]) ?? [0.003, 0.004]
  const moved = { ...system, geometry: { type: 'Point', coordinates } }
  expect(await ann.cowork.isUserGeometryLike(wells, geoID, 'ann', moved)).toBe(false)
  expect(await ann.cowork.updateUserGeometry(wells, geoID, 'ann', moved)).toBe(true)
  expect(places(await ann.objects('Wells'))).toEqual([[0.003, 0.004]])
  // The number exists, but under the owner 'ann', so nothing matches. The quote in the name must
  // lead to false too, not to a failing search.
  expect(await bo.cowork.updateUserGeometry(wells, geoID, "bo'", moved)).toBe(false)
})

test('members hear of an object by the layer that all have, in whatever theme it was touched', async () => {
  const well: Geometry = { type: 'Point', coordinates: [0, 0] }
  const [ann, bo] = [await member('ann', points(wgs84, [well])), await member('bo', points(wgs84, [well]))]
  // Puts a second layer of the same dataset on top of Ann's map only. As 'Wells@Field' is taken,
  // the new one becomes 'Wells#1@Field'.
  ann.session.change((now) => {
    const theme = newLayer(now, 'Field', { name: 'Wells', type: DatasetType.POINT })
    return { ...now, layers: [theme, ...now.layers] }
  })
  const theme = 'Wells#1@Field'
  await ann.editor.appoint(theme, 1)
  await ann.editor.reshape(() => ({ type: 'Point', coordinates: [0.001, 0] }))
  await ann.editor.submit()
  // The edit was made through the theme, yet the event names the plain layer, because a theme's
  // path may mean nothing on other maps.
  expect(ann.stored).toMatchObject([{ layerInfo: { path: wells }, id: 1, done: 'edited' }])
  // Somebody may have no other layer of the wells.
  const moved = sent(await ann.cowork.getUserEditGeometry(theme, 1))
  // Bo has no layer 'Wells#1@Field', so the path has to lead to his layer of the same dataset.
  expect(await bo.cowork.updateUserGeometry(theme, 1, '', moved)).toBe(true)
  expect(places(await bo.objects('Wells'))).toEqual([[0.001, 0]])
})

test('an object keeps its number when the map is opened anew, and when it is moved while it gets that', async () => {
  const ann = await member('ann', points())
  const { geoID } = await ann.draw(0.001, 0.001)
  // New operations on the same session start with an empty queue and no remembered numbers, as
  // they do after the map is opened anew.
  const anew = createCoworkOperations(ann.session)
  // Row 1 is the drawn well and is queued again with the geoID read from its values. There is no
  // row 2, so that answer is false.
  expect([await anew.noteAddedGeometry(wells, 1), await anew.noteAddedGeometry(wells, 2)]).toEqual([
    true,
    false,
  ])
  expect((await anew.getUserAddGeometry(wells, 'ann')).geoID).toBe(geoID)

  const { data } = ann.session
  const { apply } = data
  // Writes a new number into the row just before the edit is applied, as if it had been given
  // while the editor still held the older values.
  data.apply = async (...changes) => {
    await data.setValues({ path: fieldPath, dataset: 'Wells' }, 1, { geoID: 7 })
    return apply.call(data, ...changes)
  }
  await ann.editor.appoint(wells, 1)
  await ann.editor.reshape(() => ({ type: 'Point', coordinates: [0.002, 0] }))
  await ann.editor.submit()
  // Both must survive: the moved shape, and the number 7 that the editor never saw. An edit that
  // wrote its old values back would lose the number.
  expect(await ann.objects('Wells')).toMatchObject([
    { geometry: { coordinates: [0.002, 0] }, values: { geoID: 7, userID: 'ann' } },
  ])
})

test('undo takes back what one did oneself, and leaves what others did', async () => {
  const ann = await member('ann', points(wgs84, [{ type: 'Point', coordinates: [0, 0] }]))
  const mine = await ann.draw(0.001, 0.001)
  const theirs = sent(await ann.cowork.getUserEditGeometry(wells, 1))
  const at = (x: number) => ({ ...theirs, geometry: { type: 'Point', coordinates: [x, 0] } })
  // Changes row 1 through the editor, so the move becomes a step of Ann's own history, unlike the
  // changes that come in from Bo.
  const move = (x: number) =>
    ann.editor.change(({ layer, feature }) => [
      {
        layer,
        id: 1,
        before: feature,
        after: { ...feature, geometry: { type: 'Point', coordinates: [x, 0] } },
      },
    ])
  await ann.editor.appoint(wells, 1)
  await move(0.002)
  await ann.editor.submit()
  expect(await ann.cowork.addUserGeometry(wells, 7, 'bo', at(0.005))).toBe(true)
  expect(await ann.cowork.updateUserGeometry(wells, 1, '', at(0.004))).toBe(true)
  const { history } = ann.session
  // The first undo concerns Ann's move to 0.002, but Bo has since put that object at 0.004, so it
  // stays there. The second takes away the point she drew, row 2.
  await history.undo()
  await history.undo()
  expect(places(await ann.objects('Wells'))).toEqual([
    [0.004, 0],
    [0.005, 0],
  ])
  // What comes back is the same object for the others.
  await history.redo()
  // Redo restores the object under row 2 again, and the number given to that row is remembered, so
  // others don't take it for a new object.
  expect((await ann.cowork.getUserAddGeometry(wells, 'ann')).geoID).toBe(mine.geoID)
  // Bo's changes and the undo that left his shape alone raise no event, hence a single 'edited'.
  expect(ann.stored.map(({ done, id }) => [done, id])).toEqual([
    ['added', 2],
    ['edited', 1],
    ['deleted', 2],
    ['added', 2],
  ])
  expect(await ann.cowork.removeUserGeometry(wells, 7, 'bo')).toBe(true)
  expect(await ann.objects('Wells')).toHaveLength(2)
})

test('texts and symbols keep their words and looks; a look that makes no sense is left out', async () => {
  const drawings: TestDataset[] = [{ name: 'Sketch', type: DatasetType.CAD }]
  const [ann, bo] = [await member('ann', drawings), await member('bo', drawings)]
  const sketch = 'Sketch@Field'
  // The library entry behind the odd look below, where only the shape's name is replaced.
  const plot = { library: 'Rescue', code: 3, points: [2, 9] as const, shape: 'arrow' }
  const geometry: Geometry = { type: 'Point', coordinates: [0, 0] }
  await ann.editor.add(sketch, {
    geometry,
    text: 'Bridge',
    style: { text: { color: '#FF0000' } },
    values: {},
  })
  const text = sent(await ann.cowork.getUserAddGeometry(sketch, 'ann'))
  // A text also lies at a point, but it is told as kind 7, where the plain point above was 1.
  expect(text.geoType).toBe(7)
  // The colour is no colour, and 'constructor' is a name that plain JavaScript objects inherit, so
  // a careless lookup would find it. Only the size is usable.
  const odd = {
    ...text.geometry,
    style: { text: { color: 'url(x)', size: 4 }, plot: { ...plot, shape: 'constructor' } },
  }
  await bo.cowork.addUserGeometry(sketch, 1, 'ann', text.geometry)
  await bo.cowork.addUserGeometry(sketch, 2, 'ann', odd)
  expect(await bo.objects('Sketch')).toMatchObject([
    { text: 'Bridge', style: { text: { color: '#FF0000' } } },
    { text: 'Bridge', style: { text: { size: 4 } } },
  ])
  // toMatchObject would overlook extra keys. This comparison shows that the colour and the plot
  // are really gone.
  expect((await bo.objects('Sketch'))[1].style).toEqual({ text: { size: 4 } })
})

const point = { type: 'Point', coordinates: [0, 0] }
const system = { name: '', definition: wgs84.definition }
// 'toString', like 'constructor' above, is inherited by plain objects and must not pass for a
// kind. The line is well formed by itself, but the layer holds points.
test.each([
  ['of a later version', { version: 2, system, geometry: point }],
  ['without numbers', { version: 1, system, geometry: { type: 'Point', coordinates: [0, null] } }],
  ['of an unknown kind', { version: 1, system, geometry: { type: 'toString', coordinates: [0, 0] } }],
  [
    'with an open ring',
    {
      version: 1,
      system,
      geometry: {
        type: 'Polygon',
        coordinates: [
          [
            [0, 0],
            [1, 0],
            [1, 1],
            [0, 1],
          ],
        ],
      },
    },
  ],
  [
    'in a system that there isn’t',
    { version: 1, system: { ...system, definition: '+proj=nowhere' }, geometry: point },
  ],
  ['that lies nobody knows where', { version: 1, system: { ...system, definition: '' }, geometry: point }],
  [
    'that doesn’t fit the layer',
    {
      version: 1,
      system,
      geometry: {
        type: 'LineString',
        coordinates: [
          [0, 0],
          [1, 1],
        ],
      },
    },
  ],
  ['that is none', 'Point'],
])('an object %s changes nothing', async (_, geometry) => {
  const bo = await member('bo', points())
  // A letter that can't be used throws. The answer false is kept for a map that lacks the layer.
  await expect(bo.cowork.addUserGeometry(wells, 1, 'ann', geometry)).rejects.toThrow()
  expect(await bo.objects('Wells')).toEqual([])
})

test('one’s own marks stay one’s own, and nobody writes into a layer that isn’t there', async () => {
  const bo = await member('bo', points())
  const marks = createTaggingOperations(bo.session)
  await marks.openTaggingDataset('bo')
  const { layerName } = await marks.newTaggingDataset('Default_Tagging', 'bo')
  await bo.editor.add(layerName, { geometry: { type: 'Point', coordinates: [0, 0] }, values: {} })
  expect(bo.stored).toEqual([])
  const letter = { version: 1, system, geometry: point }
  // The first layer exists but holds private marks, the second isn't on the map. Both are answered
  // alike, without a layer being made for them.
  for (const layer of [layerName, 'Roads@Field'])
    expect(await bo.cowork.addUserGeometry(layer, 1, 'ann', letter)).toBe(false)
})

test('what is collected comes with its layer, as that looks', async () => {
  const [ann, bo] = [await member('ann', []), await member('bo', [])]
  const datasetName = 'marker_35'
  const place = { datasourceName: 'Field_collection', datasetName, datasetType: DatasetType.POINT }
  const { path } = await collectionLayer(ann.session, { ...place, style: '{"MarkerStyle":35}' })
  await ann.editor.add(path, { geometry: { type: 'Point', coordinates: [0, 0] }, values: {} })
  const { geoID, geometry } = sent(await ann.cowork.getUserAddGeometry(path, 'ann'))
  // A broken shape must be refused before the absent layer is made, or Bo would be left with an
  // empty one.
  await expect(bo.cowork.addUserGeometry(path, geoID, 'ann', { ...geometry, geometry: 7 })).rejects.toThrow()
  expect(bo.session.document?.layers).toEqual([])
  // The first turn creates the layer with the look sent along, the second finds it, so one layer
  // is expected below.
  for (let turn = 0; turn < 2; turn++)
    expect(await bo.cowork.addUserGeometry(path, geoID, 'ann', geometry)).toBe(true)
  expect(bo.session.document?.layers).toMatchObject([
    { dataset: datasetName, style: { marker: { symbol: 35 } } },
  ])
  expect(await bo.cowork.isUserGeometryExist(path, geoID, 'ann')).toBe(true)
})

test('members who were heard of before the map was open are on it', async () => {
  const { cowork, session, overlays } = await member('bo', points())
  await cowork.addUserTrack(0, 0, 'ann')
  await cowork.addUserTrack(0.01, 0, 'ann')
  session.replace({ ...session.document!, crs: utm })
  await vi.waitFor(() => {
    const line = overlays.get('track ann')?.[0]?.geometry.coordinates as number[][] | undefined
    expect(line).toHaveLength(2)
    // Longitude 0 would stay 0 in degrees. In zone 31, whose middle meridian is 3° east, it lies
    // near x = 166,000 m, so this proves that the track was converted anew.
    expect(line?.[0]?.[0]).toBeGreaterThan(1000)
  })
})

test('members and their ways go along when the map is told another way between datums', async () => {
  const { cowork, session, overlays } = await member('bo', points())
  const own = { name: 'Beijing 1954', definition: '+proj=longlat +ellps=krass +no_defs' }
  // Undefined until the track is drawn, which makes the waiting checks below try again.
  const east = () =>
    (overlays.get('track ann')?.[0]?.geometry.coordinates as number[][] | undefined)?.[0]?.[0]
  session.change((document) => ({ ...document, crs: own }))
  await cowork.addUserTrack(90, 0, 'ann')
  await cowork.addUserTrack(90.01, 0, 'ann')
  await vi.waitFor(() => expect(east()).toBeCloseTo(90, 6))
  // Taken as metres, 1113.2 is about 0.01 degrees on the equator, at some 111,320 m to a degree:
  // the step from 90 to 89.99.
  const transformation = { method: 9603, parameters: [1113.2, 0, 0] }
  // Name and definition stay the same, so the track must be redrawn for a change of the
  // transformation alone.
  session.change((document) => ({ ...document, crs: { ...own, transformation } }))
  await vi.waitFor(() => expect(east()).toBeCloseTo(89.99, 5))
})
