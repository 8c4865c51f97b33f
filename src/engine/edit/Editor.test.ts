/*
 * Plays taps and drags in map coordinates on small maps and checks what the editor then stores,
 * selects or tells. Every test opens a map of its own and takes the editor from its session, so no
 * edit or selection carries over. An edit needs an appointed object, a drawing a target layer;
 * then come the tool, the fingers and `submit`. Until that last call the datasets keep their
 * former objects, so results are read from storage after it.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { Action } from '../codes/Action'
import { EventConst } from '../codes/EventConst'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import { changeLayer } from '../document/layerTree'
import { newLayer } from '../document/newLayer'
import type { VectorLayer } from '../document/types'
import { unknownSystem, webMercator } from '../geometry/crs'
import { geos } from '../geometry/geos'
import { localPlane } from '../geometry/localPlane'
import { planeArea } from '../geometry/planeArea'
import { isRegion, piecesOf } from '../geometry/region'
import type { Geometry, Line } from '../geometry/types'
import { removeDataset } from '../workspace/removeDataset'
import { type Editor, editorOf } from './Editor'
import { DatasetType, fieldPath, openTestMap, type TestMap } from './testMap'

/**
 * A closed ring, counterclockwise from the lower left corner: five positions, the last equal to
 * the first.
 */
const box = (left: number, bottom: number, right: number, top: number): Line => [
  [left, bottom],
  [right, bottom],
  [right, top],
  [left, top],
  [left, bottom],
]
const polygon = (...coordinates: Line[]): Geometry => ({ type: 'Polygon', coordinates })
/** In units of 1e-8 square degrees: the parcel has 10,000. */
const areas = async (map: TestMap) =>
  (await map.objects('Parcels')).map(({ geometry }) => {
    // A missing shape, or one that is no region, counts as 0, so the list keeps one entry for each
    // stored object. Rounding drops the noise of binary fractions: 0.01 by 0.01 degrees is 0.0001,
    // times 1e8 makes 10000.
    const pieces = geometry && isRegion(geometry) ? piecesOf(geometry) : []
    return Math.round(pieces.reduce((sum, piece) => sum + planeArea(piece), 0) * 1e8)
  })

beforeAll(geos)

/**
 * Parcel 1 has an area of 10000, parcel 2 one of 5000. They share the edge at x = 0.01, so a union
 * of both is one region without a gap.
 */
const field = async () => {
  const map = await openTestMap([
    {
      name: 'Parcels',
      type: DatasetType.REGION,
      objects: [polygon(box(0, 0, 0.01, 0.01)), polygon(box(0.01, 0, 0.015, 0.01))],
    },
  ])
  const editor = editorOf(map.session)
  return { map, editor }
}

describe('the edited parcel', () => {
  type Step = (map: TestMap, editor: Editor) => Promise<unknown>
  // Expected areas come largest first. A cut at x = 0.004 leaves widths of 0.006 and 0.004, hence
  // 6000 and 4000 around the neighbour's 5000. The erasing stroke also covers part of the
  // neighbour, yet only the 0.002 by 0.002 corner of parcel 1 goes: 10000 - 400 = 9600. The corner
  // dragged up to 0.02 makes a trapezoid with a mean height of 0.015, so 15000. A new corner must
  // land on the edge, not on the touch at 0.0101, which would give 10050.
  test.each<[string, number, Step, number[]]>([
    [
      'is split by two taps',
      Action.SPLIT_BY_LINE,
      (map) => map.tap([0.004, -0.001], [0.004, 0.011]),
      [6000, 5000, 4000],
    ],
    [
      'is split by a stroke',
      Action.SPLIT_BY_LINE,
      (map) => map.drag([0.004, -0.001], [0.004, 0.011]),
      [6000, 5000, 4000],
    ],
    ['takes its neighbour in', Action.UNION_REGION, (map) => map.tap([0.012, 0.005]), [15000]],
    [
      'gets a hole',
      Action.DRAWREGION_HOLLOW_REGION,
      (map) => map.drag([0.002, 0.002], [0.004, 0.002], [0.004, 0.004], [0.002, 0.004]),
      [9600, 5000],
    ],
    [
      'gets a hole tap by tap',
      Action.DRAW_HOLLOW_REGION,
      (map) => map.tap([0.002, 0.002], [0.005, 0.002], [0.005, 0.005], [0.002, 0.005], [0.002, 0.002]),
      [9100, 5000],
    ],
    [
      'loses a corner',
      Action.DRAWREGION_ERASE_REGION,
      (map) => map.drag([0.008, 0.008], [0.02, 0.008], [0.02, 0.02], [0.008, 0.02]),
      [9600, 5000],
    ],
    [
      'moves whole',
      Action.MOVE_GEOMETRY,
      (map) => map.drag([0.005, 0.005], [0, 0.005], [-0.005, 0.005]),
      [10000, 5000],
    ],
    ['follows a dragged corner', Action.VERTEXEDIT, (map) => map.drag([0, 0.01], [0, 0.02]), [15000, 5000]],
    ['loses a tapped corner', Action.VERTEXDELETE, (map) => map.tap([0, 0.0101]), [5000, 5000]],
    [
      'stays as it is when an edge gets a corner',
      Action.VERTEXADD,
      (map) => map.tap([0.005, 0.0101]),
      [10000, 5000],
    ],
  ])('%s', async (_, action, work, expected) => {
    const { map, editor } = await field()
    const before = await areas(map)
    await editor.appoint('Parcels@Field', 1)
    await editor.setAction(action)
    await work(map, editor)
    expect(await areas(map)).toEqual(before)
    expect(map.hidden.get('Parcels@Field')).toContain(1)

    expect(await editor.submit()).toBe(true)
    // Sorting keeps the test independent of which piece of a split stays object 1 and which
    // becomes a new one.
    expect((await areas(map)).sort((a, b) => b - a)).toEqual(expected)
    expect(await editor.submit()).toBe(false)
    await editor.setAction(Action.SELECT)
    expect(map.hidden.size).toBe(0)

    // A split writes two objects, a union changes one and removes another, yet a single undo takes
    // the whole submit back.
    await map.session.history.undo()
    expect(await areas(map)).toEqual(before)
    await map.session.history.redo()
    expect((await areas(map)).sort((a, b) => b - a)).toEqual(expected)
  })

  test('has its hole filled with a new parcel, or patched', async () => {
    const { map, editor } = await field()
    await editor.appoint('Parcels@Field', 1)
    await editor.setAction(Action.DRAWREGION_HOLLOW_REGION)
    await map.drag([0.002, 0.002], [0.004, 0.002], [0.004, 0.004], [0.002, 0.004])
    await editor.setAction(Action.FILL_HOLLOW_REGION)
    // The first tap hits solid ground and must fill nothing. The second is in the hole, which is
    // still pending from the tool before, so one submit writes both the parcel of 9600 and the new
    // one of 400. Patching later closes the hole in parcel 1 and leaves the new parcel as it is.
    await map.tap([0.008, 0.008], [0.003, 0.003])
    await editor.submit()
    expect(await areas(map)).toEqual([9600, 5000, 400])
    await editor.setAction(Action.PATCH_HOLLOW_REGION)
    await map.tap([0.003, 0.003])
    await editor.submit()
    expect(await areas(map)).toEqual([10000, 5000, 400])
  })
})

test('an edit outlives its tool, goes back step by step, and cancel gives back what is stored', async () => {
  const { map, editor } = await field()
  await editor.appoint('Parcels@Field', 1)
  await editor.setAction(Action.VERTEXEDIT)
  await map.drag([0, 0.01], [0, 0.02])
  await editor.setAction(Action.MOVE_GEOMETRY)
  await map.drag([0.005, 0.005], [0.004, 0.005])
  const { history } = map.session
  expect([history.count, history.index]).toEqual([2, 1])
  await history.undo()
  // Only the move is taken back: the corner that the earlier tool pulled up is still at 0.02.
  expect(editor.subject?.feature.geometry?.coordinates).toEqual([
    [
      [0, 0],
      [0.01, 0],
      [0.01, 0.01],
      [0, 0.02],
      [0, 0],
    ],
  ])
  editor.cancel()
  expect([map.hidden.size, map.overlays.size, await editor.submit()]).toEqual([0, 0, false])
  expect(await areas(map)).toEqual([10000, 5000])
})

test('a change that is still being worked out is asked about, and none of it follows a cancel', async () => {
  const { editor } = await field()
  const moveSlowly = () =>
    editor.reshape(async () => {
      await new Promise((done) => setTimeout(done, 20))
      return polygon(box(0, 0, 0.005, 0.01))
    })
  await editor.appoint('Parcels@Field', 1)
  void moveSlowly()
  // Asked while the shape is still being worked out. An editor that looked only at finished
  // changes would answer false, and the change could be lost without a question.
  expect(await editor.hasUnsaved()).toBe(true)
  // The cancel falls between start and result. The shape that arrives afterwards has to be
  // dropped, or the cancelled edit would be pending again.
  const late = moveSlowly()
  editor.cancel()
  await late
  expect(await editor.hasUnsaved()).toBe(false)
})

test('a failed submit keeps the edit, and the next one writes it', async () => {
  const { map, editor } = await field()
  await editor.appoint('Parcels@Field', 1)
  await editor.setAction(Action.VERTEXDELETE)
  await map.tap([0, 0.01])
  // Kept so that the write can fail once and work the second time. No finger moves between the two
  // submits, so the triangle of 5000 stored at the end comes from the edit that the failure left
  // pending.
  const { apply } = map.session.data
  map.session.data.apply = () => Promise.reject(new Error('No room'))
  await expect(editor.submit()).rejects.toThrow('No room')
  map.session.data.apply = apply
  expect(await editor.submit()).toBe(true)
  expect(await areas(map)).toEqual([5000, 5000])
})

test('what others wrote into the object meanwhile stays', async () => {
  const map = await openTestMap([
    {
      name: 'Marks',
      type: DatasetType.CAD,
      objects: [
        { geometry: { type: 'Point', coordinates: [0, 0] }, values: {}, style: { marker: { size: 3 } } },
      ],
    },
  ])
  const editor = editorOf(map.session)
  await editor.appoint('Marks@Field', 1)
  await editor.setAction(Action.MOVE_GEOMETRY)
  await map.drag([0, 0], [0.005, 0])
  // The move is still pending, so this reads the mark at [0, 0]. Written back with another size,
  // it plays a change from elsewhere. The submit may bring in only the new place: writing the
  // whole object as it was when the edit began would turn the size from 9 back to 3.
  const [mark] = await map.objects('Marks')
  const restyled = { ...mark, style: { marker: { size: 9 } } }
  const [{ path }] = [...map.session.datasources.values()].map((each) => ({ path: each }))
  await map.session.data.apply(path, [{ dataset: 'Marks', id: 1, before: mark, after: restyled }])
  await editor.submit()
  expect(await map.objects('Marks')).toEqual([
    {
      id: 1,
      geometry: { type: 'Point', coordinates: [0.005, 0] },
      values: {},
      style: { marker: { size: 9 } },
    },
  ])
})

test('a deleted object comes back also when a field has gone meanwhile', async () => {
  const { map, editor } = await field()
  const { data, history } = map.session
  const ref = { path: fieldPath, dataset: 'Parcels' }
  for (const name of ['OWNER', 'YEAR']) await data.addField(ref, plainField(name, FieldType.TEXT))
  await data.setValues(ref, 1, { OWNER: 'Li', YEAR: '1987' })
  await editor.remove('Parcels@Field', [1])
  // The parcel had both values when it was deleted, but its dataset has no YEAR by the time of the
  // undo. It has to come back with what still fits instead of failing over the lost field.
  await data.removeField(ref, 'YEAR')
  await history.undo()
  expect((await map.objects('Parcels'))[0].values).toEqual({ OWNER: 'Li' })
})

test.each(['an edited object', 'a drawing'])(
  '%s can tell that its dataset was deleted meanwhile',
  async (what) => {
    const { map, editor } = await field()
    const files = new DeviceFiles(memoryStore()) as unknown as FileService
    if (what === 'a drawing') {
      editor.target = 'Parcels@Field'
      await editor.setAction(Action.CREATEPOLYGON)
      await map.tap([0, 0.011], [0.01, 0.011], [0.01, 0.015])
    } else {
      await editor.appoint('Parcels@Field', 1)
      await editor.reshape(() => polygon(box(0, 0, 0.01, 0.012)))
    }
    await removeDataset(map.session, files, { path: fieldPath, dataset: 'Parcels' })
    // Both kinds of work fail with the same error name, by which a caller can tell this case from
    // others, and both stay unsaved in the editor instead of being dropped.
    await expect(editor.submit()).rejects.toMatchObject({ name: 'NotFound' })
    expect(editor.isUnsaved).toBe(true)
  },
)

// The tap at [0.012, 0.005] is inside the house, which spans 0.011 to 0.013 and 0.004 to 0.006 in
// a higher layer. The house must neither block the union nor join in: 10000 + 5000 = 15000.
test('a neighbour is taken in from under a house, too', async () => {
  const map = await openTestMap([
    { name: 'Houses', type: DatasetType.REGION, objects: [polygon(box(0.011, 0.004, 0.013, 0.006))] },
    {
      name: 'Parcels',
      type: DatasetType.REGION,
      objects: [polygon(box(0, 0, 0.01, 0.01)), polygon(box(0.01, 0, 0.015, 0.01))],
    },
  ])
  const editor = editorOf(map.session)
  await editor.appoint('Parcels@Field', 1)
  await editor.setAction(Action.UNION_REGION)
  await map.tap([0.012, 0.005])
  await editor.submit()
  expect(await areas(map)).toEqual([15000])
})

test('an object that a theme shows, too, is one and the same to fingers', async () => {
  const { map, editor } = await field()
  map.session.change((now) => {
    const themed = newLayer(now, 'Field', { name: 'Parcels', type: DatasetType.REGION })
    return { ...now, layers: [themed, ...now.layers] }
  })
  const corners = async () => (await map.objects('Parcels'))[0].geometry?.coordinates
  await editor.appoint('Parcels@Field', 1)
  await editor.setAction(Action.UNION_REGION)
  // This tap meets the appointed parcel itself, which two layers show by now. Taking it for a
  // neighbour would unite it with itself and leave an edit that changes nothing.
  await map.tap([0.004, 0.005])
  expect(editor.isUnsaved).toBe(false)

  await editor.setAction(Action.VERTEXEDIT)
  // The corner ends close to where it began, and the dataset, shown by two layers, still has the
  // old one at [0, 0]. It must not snap back to its own former place.
  await map.drag([0, 0], [-0.0005, -0.0005])
  await editor.submit()
  expect(await corners()).toEqual([
    [[-0.0005, -0.0005], ...box(0, 0, 0.01, 0.01).slice(1, 4), [-0.0005, -0.0005]],
  ])

  // Parcel 1 is still the subject after the submit, so nothing is appointed anew. Its corner at
  // -0.0005 made it 10500, and the neighbour adds 5000. The second tap hits a parcel that is
  // already taken in and must change nothing.
  await editor.setAction(Action.UNION_REGION)
  await map.tap([0.012, 0.005])
  await map.tap([0.012, 0.005])
  await editor.submit()
  expect(await areas(map)).toEqual([15500])
})

test('beside another one, a point lies where it was touched or let go; a corner takes the place that is there', async () => {
  const tree = [0, 0]
  const map = await openTestMap([
    { name: 'Parcels', type: DatasetType.REGION, objects: [polygon(box(0.0006, -0.01, 0.01, 0.01))] },
    { name: 'Trees', type: DatasetType.POINT, objects: [{ type: 'Point', coordinates: tree }] },
    { name: 'Roads', type: DatasetType.LINE },
  ])
  const editor = editorOf(map.session)
  const places = async (dataset: string) =>
    (await map.objects(dataset)).map(({ geometry }) => geometry?.coordinates)
  editor.target = 'Trees'
  await editor.setAction(Action.CREATEPOINT)
  // The tree at [0, 0] and the parcel's edge at x = 0.0006 are both within 0.0007 degrees of this
  // touch. A point still keeps its own place, or the new tree would fall on the old one.
  await map.tap([0.0005, 0.0004])
  await editor.submit()
  expect(await places('Trees')).toEqual([tree, [0.0005, 0.0004]])

  await editor.appoint('Trees@Field', 2)
  await editor.setAction(Action.VERTEXEDIT)
  await map.drag([0.0005, 0.0004], [0.0004, -0.0003])
  await editor.submit()
  expect(await places('Trees')).toEqual([tree, [0.0004, -0.0003]])

  editor.target = 'Roads'
  await editor.setAction(Action.CREATEPOLYLINE)
  // Unlike a point, the corner of a line takes over a place nearby: the first tap is less than
  // 0.0004 degrees from the tree and is stored as [0, 0].
  await map.tap([-0.0003, 0.0002], [0.005, 0.005])
  await editor.submit()
  expect(await places('Roads')).toEqual([[tree, [0.005, 0.005]]])
})

describe('drawing', () => {
  const sketch = () =>
    openTestMap([
      { name: 'Trees', type: DatasetType.POINT },
      { name: 'Roads', type: DatasetType.LINE, crs: webMercator },
    ])

  test('stores one object with each submit, in the system of its layer', async () => {
    const map = await sketch()
    const editor = editorOf(map.session)
    editor.target = 'Roads@Field'
    await editor.setAction(Action.CREATEPOLYLINE)
    await map.tap([0, 0], [0.001, 0], [0.001, 0.001])
    await map.session.history.undo()
    expect(await editor.submit()).toBe(true)
    expect(await editor.submit()).toBe(false)
    // The tool stays in hand after a submit, so these taps begin a new line without another
    // `setAction`. More than two corners in it would mean that it went on from the first.
    await map.tap([0, 0.002], [0.003, 0.002])
    await editor.submit()
    const [first, second] = await map.objects('Roads')
    const [[, end]] = [first.geometry!.coordinates as Line]
    // A thousandth of a degree along the equator is 111.319 metres in Web Mercator.
    expect(end[0]).toBeCloseTo(111.319, 2)
    expect(second.geometry?.coordinates).toHaveLength(2)
  })

  test('ends with its tool; a layer of another kind refuses it and it can go elsewhere', async () => {
    const map = await sketch()
    const editor = editorOf(map.session)
    editor.target = 'Roads@Field'
    await editor.setAction(Action.CREATEPOINT)
    await map.tap([0, 0])
    // Choosing a tool anew, even the same one, drops the point drawn before, so nothing is left to
    // submit.
    await editor.setAction(Action.CREATEPOINT)
    expect(await editor.submit()).toBe(false)
    await map.tap([0, 0])
    // A layer of lines takes no point. The drawing survives the refusal, so the next submit can
    // store it without another tap once the target has changed.
    await expect(editor.submit()).rejects.toThrow('Roads')
    editor.target = 'Trees'
    expect(await editor.submit()).toBe(true)
    expect(await map.objects('Trees')).toHaveLength(1)
  })

  test('on a plan goes on when the map takes all numbers as they are', async () => {
    const plan = { name: 'Plan', type: DatasetType.LINE, crs: unknownSystem }
    const map = await openTestMap([plan])
    const { session } = map
    session.change((document) => ({ ...document, crs: localPlane([0, 0]) }))
    const editor = editorOf(session)
    editor.target = 'Plan'
    await editor.setAction(Action.CREATEPOLYLINE)
    await map.tap([1, 2])
    // Switched between two taps of one line, while the drawing already holds a corner. That corner
    // must keep its numbers, [1, 2], and the line must go on from it when the map begins to take
    // all numbers as they are.
    session.change(({ settings, ...rest }) => ({
      ...rest,
      settings: { ...settings, dynamicProjection: false },
    }))
    await map.tap([3, 4])
    await editor.submit()
    const line = [
      [1, 2],
      [3, 4],
    ]
    expect((await map.objects('Plan'))[0].geometry?.coordinates).toEqual(line)
  })

  test('what is no line or region yet, or a flat one, stays to go on with', async () => {
    const { map, editor } = await field()
    editor.target = 'Parcels'
    await editor.setAction(Action.CREATEPOLYGON)
    await map.tap([-0.01, -0.01], [-0.01, -0.013])
    // Two corners enclose nothing, and the third lies on one line with them at x = -0.01. Submit
    // answers false both times and keeps the corners. The fourth makes a triangle with a base of
    // 0.006 and a height of 0.004, hence 1200.
    expect(await editor.submit()).toBe(false)
    await map.tap([-0.01, -0.016])
    expect(await editor.submit()).toBe(false)
    await map.tap([-0.014, -0.013])
    expect(await editor.submit()).toBe(true)
    expect(await areas(map)).toEqual([10000, 5000, 1200])
  })

  test('a free stroke that crosses itself becomes a sound region', async () => {
    const { map, editor } = await field()
    editor.target = 'Parcels'
    await editor.setAction(Action.DRAWPLOYGON)
    // The stroke is a bow tie that crosses itself at [-0.0075, -0.0075]. Its halves turn opposite
    // ways, so their signed areas would cancel out to 0. Made sound, it is two triangles of 625
    // that touch in one point.
    await map.drag([-0.01, -0.01], [-0.005, -0.005], [-0.005, -0.01], [-0.01, -0.005])
    await editor.submit()
    expect((await areas(map))[2]).toBe(1250)
    expect((await map.objects('Parcels'))[2].geometry?.type).toBe('MultiPolygon')
  })
})

describe('selection', () => {
  // Both events go into one list, so their order and number are checked as well. Call it before
  // the taps: earlier events are not heard.
  const told = (map: TestMap) => {
    const events: unknown[] = []
    for (const event of [EventConst.MAP_GEOMETRY_SELECTED, EventConst.MAP_GEOMETRY_MULTI_SELECTED])
      map.session.events.on(event, (payload) => events.push(payload))
    return events
  }

  test('by tap takes what lies on top and tells it with its fields', async () => {
    const map = await openTestMap([
      {
        name: 'Marks',
        type: DatasetType.CAD,
        objects: [polygon(box(0, 0, 0.01, 0.01)), { type: 'Point', coordinates: [0.005, 0.005] }],
      },
      { name: 'Parcels', type: DatasetType.REGION, objects: [polygon(box(-0.01, -0.01, 0.01, 0.01))] },
    ])
    const events = told(map)
    await editorOf(map.session).setAction(Action.SELECT)
    // Four taps, three events: the last one hits nothing, tells nothing and leaves the parcel
    // selected. The first is 0.0005 off the point in both directions and still gets it before the
    // region right under the finger.
    await map.tap([0.0055, 0.0055], [0.002, 0.002], [-0.005, -0.005], [0.018, 0.018])
    expect(events).toMatchObject([
      {
        id: 2,
        geometryType: 1,
        layerInfo: { path: 'Marks@Field', editable: false },
        fieldInfo: [
          { name: 'OvID', value: 2 },
          { name: 'OvGeoType', value: 1 },
        ],
      },
      { id: 1, geometryType: 5, layerInfo: { path: 'Marks@Field' } },
      { id: 1, geometryType: 5, layerInfo: { path: 'Parcels@Field' } },
    ])
    expect([...editorOf(map.session).selection.layers]).toEqual([['Parcels@Field', [1]]])
  })

  test('by tap takes what is nearest, and points and lines also from under the regions of a higher layer', async () => {
    const point = (...coordinates: number[]): Geometry => ({ type: 'Point', coordinates })
    const road: Line = [
      [-0.01, 0],
      [0.01, 0],
    ]
    const outline = box(0.012, 0.001, 0.018, 0.009)
    const symbol: Geometry = { type: 'MultiLineString', coordinates: [outline.slice(0, 2), outline] }
    const plot = { library: 'Plans', code: 1, points: [2, 2] as const, shape: 'cordon' as const }
    const map = await openTestMap([
      {
        name: 'Parcels',
        type: DatasetType.REGION,
        objects: [polygon(box(-0.01, -0.01, 0.01, 0.01)), polygon(box(0.01, -0.01, 0.02, 0.01))],
      },
      { name: 'Roads', type: DatasetType.LINE, objects: [{ type: 'LineString', coordinates: road }] },
      { name: 'Trees', type: DatasetType.POINT, objects: [point(0, 0), point(0.0004, 0), point(0.0008, 0)] },
      { name: 'Plan', type: DatasetType.CAD, objects: [{ geometry: symbol, style: { plot }, values: {} }] },
    ])
    const editor = editorOf(map.session)
    await editor.setAction(Action.SELECT)
    const found: unknown[] = []
    // At [0.0015, 0] the finger is right on the road and 0.0007 beside the third tree, yet the
    // tree wins: points go before lines, and lines before regions. At 0.0098 and 0.0102 it is
    // 0.0002 to either side of the parcels' border. The middle of the symbol gives the parcel
    // there, while 0.0088 is close enough to the upper stroke at 0.009.
    for (const place of [
      [0, 0.0001],
      [0.0003, 0.0001],
      [0.0015, 0],
      [0.005, 0.0005],
      [0.0098, 0.005],
      [0.0102, 0.005],
      [0.015, 0.005],
      [0.015, 0.0088],
    ]) {
      await map.tap(place)
      found.push(...editor.selection.layers)
    }
    expect(found).toEqual([
      ['Trees@Field', [1]],
      ['Trees@Field', [2]],
      ['Trees@Field', [3]],
      ['Roads@Field', [1]],
      ['Parcels@Field', [1]],
      ['Parcels@Field', [2]],
      ['Parcels@Field', [2]],
      ['Plan@Field', [1]],
    ])

    // A kind given to the tool narrows the choice. `region` passes over tree and road at [0, 0];
    // `plot` takes the symbol by its empty middle, 0.004 from the nearest stroke, where the open
    // choice gave the parcel.
    await editor.setAction(Action.SELECT, 'region')
    await map.tap([0, 0])
    expect([...editor.selection.layers]).toEqual([['Parcels@Field', [1]]])
    await editor.setAction(Action.SELECT, 'plot')
    await map.tap([0.015, 0.005])
    expect([...editor.selection.layers]).toEqual([['Plan@Field', [1]]])
  })

  test('takes no object whose class a theme hides, by tap or by rectangle', async () => {
    const tree = (kind: string) => ({
      geometry: { type: 'Point' as const, coordinates: [0, 0] },
      values: { KIND: kind },
    })
    // More than are looked at under one finger.
    const elms = Array.from({ length: 250 }, () => tree('elm'))
    const fields = [plainField('KIND', FieldType.TEXT)]
    const map = await openTestMap([
      { name: 'Parcels', type: DatasetType.REGION, objects: [polygon(box(-0.01, -0.01, 0.01, 0.01))] },
      { name: 'Trees', type: DatasetType.POINT, fields, objects: [tree('oak'), ...elms] },
    ])
    const hide = (...hidden: string[]) => {
      const items = ['oak', 'elm'].map((value) => ({
        value,
        visible: !hidden.includes(value),
        color: '#00FF00',
      }))
      const classes = { scheme: { kind: 'distinct' as const, colors: [] }, items }
      map.session.change((now) =>
        changeLayer(now, 'Trees@Field', (layer) => ({
          ...(layer as VectorLayer),
          theme: { kind: 'unique', field: 'KIND', classes },
        })),
      )
    }
    const editor = editorOf(map.session)
    const found: unknown[] = []
    // First only the oak can be seen, and 250 hidden elms on the same spot must not keep it from
    // being found. Then no tree can be seen, and the tap goes through to the parcel.
    for (const hidden of [['elm'], ['oak', 'elm']]) {
      hide(...hidden)
      await editor.setAction(Action.SELECT)
      await map.tap([0, 0])
      found.push([...editor.selection.layers])
      await editor.setAction(Action.SELECT_BY_RECTANGLE)
      await map.drag([-0.001, -0.001], [0.001, 0.001])
      found.push([...editor.selection.layers])
    }
    const [oak, parcel] = [
      ['Trees@Field', [1]],
      ['Parcels@Field', [1]],
    ]
    expect(found).toEqual([[oak], [parcel, oak], [parcel], [parcel]])
  })

  test('takes what can be seen before a point of a heat map, and no corner snaps to such a point', async () => {
    const tree: Geometry = { type: 'Point', coordinates: [0, 0] }
    const map = await openTestMap([
      { name: 'Trees', type: DatasetType.POINT, objects: [tree] },
      { name: 'Parcels', type: DatasetType.REGION, objects: [polygon(box(-0.01, -0.01, 0.01, 0.01))] },
      { name: 'Roads', type: DatasetType.LINE },
    ])
    const scheme = { kind: 'ordered' as const, colors: ['#FFFFFF', '#FF0000'] }
    const theme = { kind: 'heat' as const, radius: 40, blur: 0.8, weight: 0.1, scheme }
    map.session.change((now) =>
      changeLayer(now, 'Trees@Field', (layer) => ({ ...(layer as VectorLayer), theme })),
    )
    const editor = editorOf(map.session)
    await editor.setAction(Action.SELECT)
    // The tree lies exactly here in the upper layer, but a heat map shows no single points, so the
    // parcel is taken.
    await map.tap([0, 0])
    expect([...editor.selection.layers]).toEqual([['Parcels@Field', [1]]])
    editor.target = 'Roads'
    await editor.setAction(Action.CREATEPOLYLINE)
    await map.tap([0.0005, 0.0005], [0.005, 0.005])
    await editor.submit()
    expect((await map.objects('Roads'))[0].geometry?.coordinates).toEqual([
      [0.0005, 0.0005],
      [0.005, 0.005],
    ])
  })

  test('by tap takes what is drawn far from its place, but nothing from under an opaque layer', async () => {
    const map = await openTestMap([
      { name: 'Parcels', type: DatasetType.REGION, objects: [polygon(box(-0.01, -0.01, 0.01, 0.01))] },
      { name: 'Trees', type: DatasetType.POINT, objects: [{ type: 'Point', coordinates: [0, 0.005] }] },
    ])
    const editor = editorOf(map.session)
    await editor.setAction(Action.SELECT)
    const found: unknown[] = []
    for (const isCovered of [false, true]) {
      // Sets what the drawn layer reports under the finger: object 1 is hit although its place is
      // 0.005 degrees from the tap. In the second round the spot counts as covered, and the parcel
      // is taken instead.
      map.painted.set('Trees@Field', {
        hits: [{ id: 1, beside: 0, fromMiddle: 50 }],
        withoutRoom: [],
        isCovered,
      })
      await map.tap([0, 0])
      found.push(...editor.selection.layers)
    }
    expect(found).toEqual([
      ['Trees@Field', [1]],
      ['Parcels@Field', [1]],
    ])
  })

  // The second touch is the first one turned counterclockwise by 90 degrees about the text's
  // place: [x, y] becomes [-y, x].
  test.each([
    [0, [0.012, -0.0007]],
    [90, [0.0007, 0.012]],
  ])(
    'by tap on the last letter of a text that is turned by %i°, not of one that found no room',
    async (angle, touch) => {
      const context = { measureText: (text: string) => ({ width: 8 * text.length }) }
      vi.stubGlobal(
        'OffscreenCanvas',
        class {
          getContext = () => context
        },
      )
      const geometry: Geometry = { type: 'Point', coordinates: [0, 0] }
      const well = { geometry, text: 'Old well by the gate', style: { text: { angle } }, values: {} }
      const map = await openTestMap([{ name: 'Marks', type: DatasetType.CAD, objects: [well, well] }])
      // Both texts are alike and at the same place, so a finger would hit either. Having found no
      // room is all that rules the second one out.
      map.painted.set('Marks@Field', { hits: [], withoutRoom: [2], isCovered: false })
      const events = told(map)
      await editorOf(map.session).setAction(Action.SELECT)
      // The first touch is beside the text at both angles, so only the second one may cause an
      // event.
      await map.tap([0.012, 0.003], touch)
      expect(events).toMatchObject([{ id: 1, geometryType: 7 }])
    },
  )

  test('without dynamic projection finds objects where their numbers are drawn', async () => {
    const point: Geometry = { type: 'Point', coordinates: [0.01, 0.01] }
    const map = await openTestMap([
      { name: 'Plan', type: DatasetType.POINT, crs: webMercator, objects: [point] },
    ])
    const { session } = map
    session.change((now) => ({ ...now, settings: { ...now.settings, dynamicProjection: false } }))
    const editor = editorOf(session)
    await editor.setAction(Action.SELECT)
    const events = told(map)
    // Converted to degrees, 0.01 metres would lie about 0.00000009 from zero, far from this tap.
    // The object is found only if its numbers are taken as the map's own.
    await map.tap([0.01, 0.01])
    expect(events).toHaveLength(1)
  })

  test('by rectangle takes everything that it touches', async () => {
    const { map, editor } = await field()
    const events = told(map)
    await editor.setAction(Action.SELECT_BY_RECTANGLE)
    // The first rectangle reaches across the border at x = 0.01, so it touches both parcels and
    // contains neither. The second is within parcel 2, and a single object is told in the form
    // that a tap has, not as a list.
    await map.drag([0.009, 0.001], [0.012, 0.002])
    await map.drag([0.012, 0.001], [0.013, 0.002])
    expect(events).toMatchObject([
      { geometries: [{ layerInfo: { path: 'Parcels@Field' }, ids: [2, 1] }] },
      { id: 2 },
    ])
  })
})
