/*
 * Checks what the map bridge makes of its arguments before the engine sees them: which method it
 * picks, which defaults it fills in and when it makes no call. The fake service records each call
 * as a list of method name and arguments. Two pure helpers, for workspace kinds and packed
 * colours, are tested directly.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { platform } from '@/platform/platform'
import { fakeService } from '../fakeService'
import { OMap } from './OMap'
import { type Channels, packEditColor } from './packEditColor'
import { workspaceType } from './workspaceType'

let calls: unknown[][]
beforeEach(() => {
  calls = fakeService('OMap')
})
// One test below switches to iOS, and the platform is shared by all of them.
afterEach(() => {
  platform.os = 'android'
})

/**
 * Follows each opening in the table: turning and slanting by touch go off, and both angles return
 * to 0.
 */
const north = [
  ['enableRotateTouch', false],
  ['enableSlantTouch', false],
  ['setMapAngle', 0],
  ['setMapSlantAngle', 0],
]
const source = { server: '/roads.pqb', engineType: 219, alias: 'roads' } as const

// Each row holds a title, a call and the full list of engine calls expected, where an empty list
// means none. Index 0 must still count as an index, as in `undo(0)`, and -5 is sent as -1.
test.each<[string, () => unknown, unknown[][]]>([
  ['a map by its place', () => OMap.openMap(2), [['openMapByIndex', 2, false, null], ...north]],
  ['a map by its name', () => OMap.openMap('Port'), [['openMapByName', 'Port', false, null], ...north]],
  [
    'no layer of a datasource',
    () => OMap.openDatasource(source, -5),
    [['openDatasourceWithIndex', source, -1, true, true], ...north],
  ],
  [
    'a datasource alone',
    () => OMap.openDatasource(source),
    [['openDatasourceWithName', source, '', true, true], ...north],
  ],
  ['a map without a name', () => OMap.addMap(), []],
  ['no map to remove', () => OMap.removeMap(), []],
  ['the open map to remove', () => OMap.removeMap(-1), [['removeMapByIndex', -1]]],
  ['a new name', () => OMap.saveMapName('A', 'B'), [['saveMapName', 'A', 'B', {}, false, false, true]]],
  ['the first step back', () => OMap.undo(0), [['undoWithIndex', 0]]],
  ['one step back', () => OMap.undo(), [['undo']]],
  ['steps to forget', () => OMap.removeHistory(2, 5), [['removeRange', 2, 5]]],
  ['half a place', () => OMap.moveToPoint({ x: 10 }), []],
  ['no place', () => OMap.moveToPoint(), [['moveToPoint', { x: 116.35805, y: 39.70361 }]]],
  ['a colour', () => OMap.setMapBackgroundColor('#1e477C'), [['setMapBackgroundColor', 30, 71, 124]]],
  [
    'bounds',
    () => OMap.setMapViewBounds({ left: 1, bottom: 2, right: 3, top: 4 }),
    [['setMapViewBounds', 1, 2, 3, 4]],
  ],
  [
    'a tagging dataset',
    () => OMap.newTaggingDataset('A', 'u'),
    [['newTaggingDataset', 'A', 'u', true, 'normal']],
  ],
])('%s reaches the engine as it expects it', async (_, call, expected) => {
  await call()
  expect(calls).toEqual(expected)
})

// The getter must follow the reset that opening brings, not just the last call of the setter.
test('whatever is opened takes the turning gesture away again', async () => {
  OMap.enableRotateTouch(true)
  expect(OMap.isEnableRotateTouch()).toBe(true)
  await OMap.openMap('Port')
  expect(OMap.isEnableRotateTouch()).toBe(false)
})

// Endings count in all capitals or all small letters; the mixed "Ovwu" falls back to 1. A dot in a
// folder's name doesn't count, and a bare "oxw" is read as an ending.
test.each([
  ['/a/b.OVWU', 9],
  ['/a/b.Ovwu', 1],
  ['/a/b.oxwu', 8],
  ['/a/b.ovw', 5],
  ['/a/b.oxw', 4],
  ['/a/b.pqb', 219],
  ['/a.oxw/b', 1],
  ['oxw', 4],
  ['b', 1],
])('the file %s is a workspace of kind %d', (path, type) => {
  expect(workspaceType(path)).toBe(type)
})

// Red is 0xFFFF0000 on Android, which as a signed 32-bit number is -65536. On iOS red and blue
// change places, giving 0xFF0000FF or -16776961. An alpha of 0.5 becomes 127, which leaves the
// sign bit clear.
test.each<[Channels, number, number]>([
  [[255, 0, 0, 1], -65536, -16776961],
  [[0, 0, 255, 1], -16776961, -65536],
  [[0, 0, 0, 0.5], 127 * 2 ** 24, 127 * 2 ** 24],
])('the editing colour %j is %d on Android and %d on iOS', (color, android, ios) => {
  expect(packEditColor(color, 'android')).toBe(android)
  expect(packEditColor(color, 'ios')).toBe(ios)
})

// The same red gives two numbers on iOS: the stroke keeps the Android order, the node doesn't. A
// colour that is already a number passes unchanged.
test('the stroke colour is packed alike on every device', async () => {
  platform.os = 'ios'
  await OMap.setMapControlStyle({ strokeColor: [255, 0, 0, 1], nodeColor: [255, 0, 0, 1], objectColor: 7 })
  expect(calls).toEqual([
    ['setMapControlStyle', { strokeColor: -65536, nodeColor: -16776961, objectColor: 7 }],
  ])
})

// "Buffer" and "Buffer_1" are taken, so the third question is the first to succeed.
test('a free dataset name is built from the base name', async () => {
  const taken = ['Buffer', 'Buffer_1']
  fakeService('ODatasource', { isAvailableDatasetName: (_: string, name: string) => !taken.includes(name) })
  expect(await OMap.getAvailableDatasetName('field', 'Buffer')).toBe('Buffer_2')
})

// The number 0 is a place and the text "0" an alias. Undefined becomes the empty alias, while null
// makes no call.
test('a datasource is closed by its place or its alias, and nothing without either', async () => {
  const datasourceCalls = fakeService('ODatasource')
  for (const datasource of [0, '0', undefined, null]) await OMap.closeDatasource(datasource)
  expect(datasourceCalls).toEqual([
    ['closeDatasourceByIndex', 0],
    ['closeDatasourceByAlias', '0'],
    ['closeDatasourceByAlias', ''],
  ])
})
