/*
 * Checks the road cleaning operations on three small roads in one line dataset. Each case gets a
 * fresh town, performs one operation by road id or by a place on the screen, and compares all
 * roads as lines of text. Successful edits are also undone and redone; edits that can do nothing
 * must answer false and leave the roads as they were.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import { openTestMap } from '../edit/testMap'
import { linesOf } from '../geometry/lines'
import type { Line } from '../geometry/types'
import { createRoadCleaning } from './roadCleaning'

const main: Line = [
  [0, 0],
  [0.01, 0],
]
const oak: Line = [
  [0.005, -0.005],
  [0.005, 0.005],
]
/**
 * The lane begins 0.001 above the main road without touching it, and its middle point lies on the
 * straight line between its ends. So it can be extended downwards, and thinning can leave that
 * point out.
 */
const lane: Line = [
  [0.008, 0.001],
  [0.008, 0.002],
  [0.008, 0.004],
]
const roads = { datasourceName: 'Field', datasetName: 'Roads' }

async function town() {
  const names = ['Main Street', 'Oak Avenue', 'Lane']
  const objects = [main, oak, lane].map((coordinates, n) => ({
    geometry: { type: 'LineString' as const, coordinates },
    values: { RoadName: names[n] },
  }))
  const fields = [plainField('RoadName', FieldType.WTEXT)]
  const map = await openTestMap([{ name: 'Roads', type: DatasetType.LINE, fields, objects }])
  const told = async () =>
    (await map.objects('Roads')).map(({ geometry, values }) => {
      // Rounding to nine decimals hides the tiny errors of the way through screen coordinates, and
      // the plus sign drops trailing zeros, so that the texts can be compared exactly.
      const positions = linesOf(geometry!)[0].map((each) => each.map((n) => +n.toFixed(9)).join(' '))
      return `${values.RoadName}: ${positions.join(', ')}`
    })
  const screen = (x: number, y: number) => map.session.view!.toScreen([x, y])
  return { map, told, screen, cleaning: createRoadCleaning(map.session, async () => {}) }
}
type Town = Awaited<ReturnType<typeof town>>

/**
 * The roads have the ids 1, 2 and 3 in this order. An edited road keeps its place in the list, and
 * a part that is cut off comes last.
 */
const [mainLine, oakLine, laneLine] = [
  'Main Street: 0 0, 0.01 0',
  'Oak Avenue: 0.005 -0.005, 0.005 0.005',
  'Lane: 0.008 0.001, 0.008 0.002, 0.008 0.004',
]

// Where both a point and an id are given, the point touches the road that is changed and the id
// names the one it is changed against. The touch also picks the end: at 0.0015 the lane grows from
// its lower end down to the main road, and at -0.003 the oak road loses its southern half.
test.each<[string, (town: Town) => Promise<boolean>, string[]]>([
  [
    'cut by another road',
    ({ cleaning }) => cleaning.lineSplitByLine({ id1: 1, id2: 2, ...roads }),
    ['Main Street: 0 0, 0.005 0', oakLine, laneLine, 'Main Street: 0.005 0, 0.01 0'],
  ],
  [
    'cut where it was touched',
    // Half a finger beside it.
    ({ cleaning, screen }) => cleaning.pointSplitLine({ point: screen(0.002, 0.0004), ...roads }),
    ['Main Street: 0 0, 0.002 0', oakLine, laneLine, 'Main Street: 0.002 0, 0.01 0'],
  ],
  [
    'extended to another road',
    ({ cleaning, screen }) => cleaning.extendLine({ point: screen(0.008, 0.0015), id: 1, ...roads }),
    [mainLine, oakLine, 'Lane: 0.008 0, 0.008 0.001, 0.008 0.002, 0.008 0.004'],
  ],
  [
    'trimmed at another road',
    ({ cleaning, screen }) => cleaning.trimLine({ point: screen(0.005, -0.003), id: 1, ...roads }),
    [mainLine, 'Oak Avenue: 0.005 0, 0.005 0.005', laneLine],
  ],
  [
    'thinned',
    ({ cleaning }) => cleaning.resampleLine({ id: 3, ...roads }),
    [mainLine, oakLine, 'Lane: 0.008 0.001, 0.008 0.004'],
  ],
  [
    'turned round',
    ({ cleaning }) => cleaning.changeLineDirection({ id: 1, ...roads }),
    ['Main Street: 0.01 0, 0 0', oakLine, laneLine],
  ],
])('a road is %s; its parts keep its name, and undo gives it back', async (_, work, result) => {
  const here = await town()
  const before = await here.told()
  expect(await work(here)).toBe(true)
  expect(await here.told()).toEqual(result)
  await here.map.session.history.undo()
  expect(await here.told()).toEqual(before)
  await here.map.session.history.redo()
  expect(await here.told()).toEqual(result)
})

test('a road that was extended to another one cuts it where it ends', async () => {
  const { cleaning, screen, told } = await town()
  await cleaning.extendLine({ point: screen(0.008, 0.0015), id: 1, ...roads })
  // The lane now only touches the main road at 0.008 0 and doesn't cross it. That has to be enough
  // for a cut.
  expect(await cleaning.lineSplitByLine({ id1: 1, id2: 3, ...roads })).toBe(true)
  expect(await told()).toContain('Main Street: 0.008 0, 0.01 0')
})

test('where slanting roads were cut at a crossing, each half trims and ends the others as the whole road did', async () => {
  const { cleaning, screen, map } = await town()
  const { session } = map
  // These two meet near 0.0039 0.0077, at no round number, so the point stored for the cut can lie
  // a trace beside the other road. Operations that compared places exactly would fail here.
  const cross: Line[] = [
    [
      [0.0011, 0.0067],
      [0.0073, 0.0089],
    ],
    [
      [0.0029, 0.0051],
      [0.0047, 0.0097],
    ],
  ]
  const ref = { path: session.path('Field')!, dataset: 'Roads' }
  const [id1, id2] = await session.data.append(
    ref,
    cross.map((coordinates) => ({ geometry: { type: 'LineString', coordinates }, values: {} })),
  )
  expect(await cleaning.lineSplitByLine({ id1: id1!, id2: id2!, ...roads })).toBe(true)
  const before = await map.objects('Roads')
  // The cut appended the second half of the first road; the first half keeps `id1`.
  const half = before.at(-1)!
  // A place on the part of the other road below the crossing, which the trim takes away.
  const south = screen(0.0031, 0.00561)
  for (const id of [id1!, half.id]) {
    expect(await cleaning.trimLine({ point: south, id, ...roads })).toBe(true)
    // It ends there now: there is nothing left to trim or to extend, and no crumb to cut off.
    const end = screen(...(linesOf(half.geometry!)[0]![0] as [number, number]))
    expect(await cleaning.extendLine({ point: end, id, ...roads })).toBe(false)
    expect(await cleaning.lineSplitByLine({ id1: id2!, id2: id, ...roads })).toBe(false)
    expect(await map.objects('Roads')).toHaveLength(before.length)
    // Gives the other road its lower part back, so that the second half is tried against the same
    // whole road.
    await session.history.undo()
  }
})

// The main road has just two points, so there is nothing to smooth or to leave out. The touch at
// 0.004 is ten times as far from it as the one that cuts it above. The lane touched at 0.004 would
// grow from its upper end, away from the main road.
test.each<[string, (town: Town) => Promise<boolean>]>([
  ['a straight edge is smoothed', ({ cleaning }) => cleaning.smoothLine({ id: 1, smooth: 5, ...roads })],
  ['there is nothing to leave out', ({ cleaning }) => cleaning.resampleLine({ id: 1, ...roads })],
  ['no road crosses', ({ cleaning }) => cleaning.lineSplitByLine({ id1: 1, id2: 3, ...roads })],
  [
    'the finger is beside all roads',
    ({ cleaning, screen }) => cleaning.pointSplitLine({ point: screen(0.002, 0.004), ...roads }),
  ],
  [
    'it would never meet the other one',
    ({ cleaning, screen }) => cleaning.extendLine({ point: screen(0.008, 0.004), id: 1, ...roads }),
  ],
])('nothing is written, and nobody is told of a success, when %s', async (_, work) => {
  const here = await town()
  expect(await work(here)).toBe(false)
  expect(await here.told()).toEqual([mainLine, oakLine, laneLine])
  expect(here.map.session.history.index).toBe(here.map.session.history.count - 1)
})
