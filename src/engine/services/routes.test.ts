import { expect, test, vi } from 'vitest'
import type { FileService } from '@/platform/files/files'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import { DatasetType, openTestMap, type TestDataset } from '../edit/testMap'
import type { Line, Position } from '../geometry/types'
import { buildNetwork } from '../roads/buildNetwork'
import { packNetwork } from '../roads/Network'
import { testStreets } from '../roads/testStreets'
import type { FoundWays } from '../roads/types'
import { WayFinder } from '../roads/WayFinder'
import { createRouteOperations } from './routes'

const fields = ['floor', 'kind', 'shaft'].map((name) => plainField(name, FieldType.TEXT))
const line = (floor: string, ...coordinates: Line) => ({
  geometry: { type: 'LineString' as const, coordinates },
  values: { floor },
})
/**
 * The shaft stays empty for doors. The lifts of the three floors share "L1" and one position.
 */
const point = (floor: string, kind: string, coordinates: Position, shaft = '') => ({
  geometry: { type: 'Point' as const, coordinates },
  values: { floor, kind, shaft },
})
/** The Mall, x 10.0052 to 10.0060, y 50.0030 to 50.0036: a door in the west, a lift in the east. */
const [west, lift, north]: Position[] = [
  [10.0052, 50.0033],
  [10.0058, 50.0033],
  [10.0058, 50.0036],
]
/**
 * A closed ring, first corner repeated at the end, shared by the three floors. Both street doors
 * lie on its edge.
 */
const outline: Line = [
  [10.0052, 50.003],
  [10.006, 50.003],
  [10.006, 50.0036],
  [10.0052, 50.0036],
  [10.0052, 50.003],
]
/**
 * Floors are listed out of order, so a sorted answer can't come from the order of storing. Their
 * ids follow this list: F2 is 1, B1 is 2 and F1 is 3, which the tests that delete floors rely on.
 */
const mall: TestDataset[] = [
  {
    name: 'Indoor floors',
    type: DatasetType.REGION,
    fields,
    objects: ['F2', 'B1', 'F1'].map((floor) => ({
      geometry: { type: 'Polygon', coordinates: [outline] },
      values: { floor },
    })),
  },
  {
    name: 'Indoor ways',
    type: DatasetType.LINE,
    fields,
    objects: [line('F1', west, lift, north), line('F2', lift, north), line('B1', lift, [10.0054, 50.0033])],
  },
  {
    name: 'Indoor points',
    type: DatasetType.POINT,
    fields,
    objects: [
      point('F1', 'street door', west),
      point('F1', 'street door', north),
      ...['F1', 'F2', 'B1'].map((floor) => point(floor, 'lift', lift, 'L1')),
    ],
  },
]
/**
 * Island runs from 10.02 to 10.03 east and is joined to no other street, so it has a road nearby
 * but no way to it.
 */
const roads = buildNetwork({
  lines: [
    ...testStreets,
    {
      positions: [
        [10.02, 50],
        [10.03, 50],
      ],
      road: 'Island',
    },
  ],
})
/**
 * Shared by the tests of this file, so a check looks at the last entry.
 */
const asked: string[] = []
/**
 * Answers the same network whatever the path, and notes which path was asked for.
 */
const files = {
  async read(path: string) {
    asked.push(path)
    return packNetwork(roads)
  },
} as unknown as FileService

/**
 * The finder and the test hold the same object, so a way found by the one is seen by the other
 * without asking the operations.
 */
async function open(datasets: TestDataset[] = []) {
  const map = await openTestMap(datasets)
  const found: FoundWays = { indoor: null, outdoor: null }
  const finder = new WayFinder(map.session, found, files)
  return { map, found, routes: createRouteOperations(map.session, finder), finder }
}

test('tells a way over roads with true lengths, and draws it until it is cleared', async () => {
  const { map, found, routes, finder } = await open()
  await routes.startNavigation({ modelFileName: '../town' })
  // The slash in the name is written as %2F and the ending is added, so the name stays a single
  // part of the path.
  expect(asked.at(-1)).toBe('/Quorvi/User/Customer/Data/Datasource/..%2Ftown.onm')
  expect(await routes.beginNavigation(10.001, 50, 10.005, 50.004)).toBe(true)
  // By hand: 0.004° of longitude and 0.004° of latitude at 50° north.
  expect(await routes.getNavPathLength(false)).toEqual({ length: 731.7 })
  // The two stretches add up to the whole: 286.78 + 444.92 = 731.70 m.
  expect(await routes.getPathInfos(false)).toEqual([
    { routeName: 'Main Street', roadLength: 286.78, turnType: 3 },
    { routeName: 'Oak Avenue', roadLength: 444.92, turnType: 12 },
  ])
  expect(found.indoor).toBeNull()
  expect(map.overlays.get('way')).toHaveLength(2)
  const fit = vi.spyOn(map.session.view!, 'fit')
  await routes.showWay({ top: 0, right: 0, bottom: 0, left: 200 })
  // The area has to take in both ends of the way, and the left margin of 200 has to arrive
  // unchanged.
  const [area, covered] = fit.mock.lastCall!
  expect([area.left <= 10.001, area.right >= 10.005, area.top >= 50.004, covered!.left]).toEqual([
    true,
    true,
    true,
    200,
  ])
  // Somebody who is led has gone past the corner, and then where no road is.
  expect((await finder.findAnew('outdoor', [10.006, 50]))?.steps[0]).toMatchObject({ length: 71.7, turn: 4 })
  expect(await finder.findAnew('outdoor', [10.003, 50.0027])).toBeNull()
  // A search that fails on the way keeps the last good result: 71.7 m back to the corner and 444.9
  // m along Oak Avenue make 516.6 m.
  expect(found.outdoor?.length).toBeCloseTo(516.6, 1)
  await routes.clearPoint()
  expect(map.overlays.size).toBe(0)
})

// The first end lies 0.0027° of latitude, about 300 m, north of the street at 50°. The second lies
// in the middle of Island.
test.each<[string, Parameters<Awaited<ReturnType<typeof open>>['routes']['beginNavigation']>]>([
  ['an end is 300 m from any road', [10.001, 50, 10.003, 50.0027]],
  ['no road leads there', [10.001, 50, 10.025, 50]],
])('finds nothing where %s, and forgets the way before', async (_, ends) => {
  const { found, routes } = await open()
  await routes.startNavigation({ modelFileName: 'town.onm' })
  // Finds a way first, so that there is one to forget. Unlike a new search for somebody already
  // led, a failed start leaves no earlier result.
  await routes.beginNavigation(10.001, 50, 10.005, 50.004)
  expect(await routes.beginNavigation(...ends)).toBe(false)
  expect([found.outdoor, await routes.getPathInfos(false)]).toEqual([null, []])
})

test('leads through a building by its lift, and to the door that lies on the way', async () => {
  const { found, routes } = await open(mall)
  const route = { startX: 10.001, startY: 50, endX: lift[0], endY: lift[1], datasourceName: 'Field' }
  expect(await routes.getDoorPoint(route)).toEqual({ x: west[0], y: west[1], floorID: 'F1' })
  // Coming from the north, the same goal is reached by the north door instead of the west one.
  expect(await routes.getDoorPoint({ ...route, startX: 10.0058, startY: 50.01 })).toMatchObject({
    y: north[1],
  })

  await routes.getStartPoint(west[0], west[1], true, 'F1')
  await routes.getEndPoint(north[0], north[1], true, 'F2')
  await routes.startIndoorNavigation('Field')
  expect(await routes.beginIndoorNavigation()).toBe(true)
  // On F1 it is 0.0006° of longitude from the door to the lift, 43.01 m; on F2 0.0003° of latitude
  // from there to the goal, 33.37 m. The ride itself adds no entry.
  expect(await routes.getPathInfos(true)).toEqual([
    { routeName: '', roadLength: 43.01, turnType: 13 },
    { routeName: '', roadLength: 33.37, turnType: 12 },
  ])
  expect(found.indoor?.steps.map(({ floor }) => floor)).toEqual(['F1', 'F2'])
  // A floor of another building counts as the one on which people come in.
  await routes.getStartPoint(west[0], west[1], true, 'Deck 7')
  // The goal on F2 is still set from before; just the start has been replaced.
  expect(await routes.beginIndoorNavigation()).toBe(true)
  expect(found.indoor?.steps[0].floor).toBe('F1')
})

test('the map shows one floor at a time, from the ground on, and none where no building is seen', async () => {
  const { map, routes } = await open(mall)
  const { session } = map
  const filters = () => session.document!.layers.map((layer) => layer.kind === 'vector' && layer.filter)
  const told: unknown[] = []
  session.events.on('com.orvane.RN.Mapcontrol.is_floor_hidden', (event) => told.push(event))
  // Gives one layer a filter of its own before a floor is shown, to see that both conditions hold
  // together afterwards.
  session.change((document) => ({
    ...document,
    layers: document.layers.map((layer) =>
      layer.name.startsWith('Indoor points') ? { ...layer, filter: "kind = 'lift'" } : layer,
    ),
  }))
  // The test's view lies at [0, 0].
  expect(await routes.getCurrentFloorID()).toBe('')
  // The floors are listed though the building is out of view, but none of them is current.
  expect(await routes.getFloorData()).toEqual({
    data: ['B1', 'F1', 'F2'].map((id) => ({ id, name: id })),
    datasource: 'Field',
    currentFloorID: '',
  })
  session.view!.moveTo({ center: lift })
  // At 0.000001° per pixel the building, 0.0008° wide, covers 800 pixels, enough to count as seen.
  Object.assign(session.view!, { pixel: () => 0.000001 })
  // A plain copy of the document is enough to set off the choice of a floor. The event comes
  // later, hence the polling.
  session.change((document) => ({ ...document }))
  await expect.poll(() => told).toEqual([{ currentFloorID: 'F1' }])
  expect(await routes.setCurrentFloorID('F2')).toBe('F2')
  // The layer's own condition is kept in brackets behind that of the floor.
  expect(filters()).toEqual(["floor = 'F2'", "floor = 'F2'", "floor = 'F2' and (kind = 'lift')"])
  // An unknown floor is refused and F2 stays shown.
  expect(await routes.setCurrentFloorID('F9')).toBe(false)
  expect(await routes.getCurrentFloorID()).toBe('F2')

  // A floor that is deleted while it is shown gives way to the ground, and the others are told without it.
  const ref = { path: session.path('Field')!, dataset: 'Indoor floors' }
  // Writes to the data directly, so the session has to be told afterwards that the dataset has
  // changed.
  const drop = async (id: number) => {
    const [before] = await session.data.features(ref, [id])
    await session.data.apply(ref.path, [{ dataset: ref.dataset, id, before: before!, after: null }])
    session.dataChanged(ref.path, ref.dataset)
  }
  // Empties the array in place, because the listener goes on pushing into this same one.
  told.length = 0
  await drop(1)
  await expect.poll(() => told).toEqual([{ currentFloorID: 'F1' }])
  expect(filters()[0]).toBe("floor = 'F1'")
  // B1 isn't the shown floor, yet its removal is told as well, since the list of floors has
  // changed.
  await drop(2)
  await expect.poll(() => told).toHaveLength(2)
  expect((await routes.getFloorData()).data).toEqual([{ id: 'F1', name: 'F1' }])
})

test('a building that comes in place of a deleted one of the same name has floors of its own', async () => {
  const { map, routes } = await open(mall)
  const { session } = map
  const { document } = session
  const path = session.path('Field')!
  const floors = async () => (await routes.getFloorData()).data.map(({ id }) => id)
  expect(await floors()).toEqual(['B1', 'F1', 'F2'])
  // The floors are deleted while no map is open and without word to the session. Opening the same
  // document again must therefore read them anew and not repeat the earlier list.
  session.replace(null)
  const ref = { path, dataset: 'Indoor floors' }
  for (const id of [1, 2]) {
    const [before] = await session.data.features(ref, [id])
    await session.data.apply(path, [{ dataset: ref.dataset, id, before: before!, after: null }])
  }
  session.replace(document)
  expect(await floors()).toEqual(['F1'])
})
