/*
 * Checks tables, searches, edits, fields and statistics of a layer's attributes against a dataset
 * in memory. Before each test a new session gets 300 wells whose values follow from their
 * position, so expected pages and sums can be worked out by hand. Tests name the layer, not the
 * dataset, and some change the layer's filter or the selection to see that the results follow.
 */
import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore as deviceStore } from '@/platform/files/memoryStore'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { StatisticMode } from '../codes/StatisticMode'
import { DataFiles } from '../data/DataFiles'
import { plainField } from '../data/plainField'
import { memoryStore } from '../data/storage/memoryStore'
import type { Value } from '../data/types'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import { wgs84 } from '../geometry/crs'
import { selectionOf } from '../selection'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { type AttributePage, createAttributeOperations } from './attributes'

/**
 * The datasource is opened by its alias alone, so the file has to lie where the session looks for
 * that name.
 */
const path = '/Quorvi/User/Customer/Data/Datasource/Site.pqb'
const layer = 'Wells@Site'
let session: Session
let attributes: ReturnType<typeof createAttributeOperations>

beforeEach(async () => {
  const data = new DataFiles(memoryStore())
  session = createSession(data)
  await data.createDatasource(path)
  await session.openDatasource('Site')
  const fields = [
    plainField('NAME', FieldType.TEXT),
    plainField('DEPTH', FieldType.INT16),
    plainField('N', FieldType.INT64),
  ]
  const dataset = await data.createDataset(path, {
    name: 'Wells',
    type: DatasetType.POINT,
    crs: wgs84,
    fields,
  })
  // Object k has DEPTH k, so both sort alike. NAME runs from W0 to W6 in turn, with W6 at 7, 14,
  // 21 and so on, 42 times. N starts at 2^60, where a plain number can no longer tell neighbours
  // apart.
  await data.append(
    { path, dataset: 'Wells' },
    Array.from({ length: 300 }, (_, i) => ({
      geometry: { type: 'Point', coordinates: [8, 50] },
      values: { NAME: `W${i % 7}`, DEPTH: i + 1, N: 2n ** 60n + BigInt(i) },
    })),
  )
  session.replace(newMap('Demo'))
  session.change((map) => ({ ...map, layers: [newLayer(map, 'Site', dataset)] }))
  attributes = createAttributeOperations(session, new DeviceFiles(deviceStore()) as unknown as FileService)
})

/**
 * Column 0 holds the object's key.
 */
const column = (page: AttributePage, index: number) => page.data.map((row) => row[index]!.value)

test('pages hold cells with the object first, and its fields when there are none', async () => {
  // Pages count from 0, so page 9 of 30 rows starts at row 270. Deepest first, that leaves the
  // objects 30 down to 1.
  const page = await attributes.getLayerAttribute(layer, 9, 30, { filter: 'DEPTH DESC' })
  expect([page.total, page.currentPage, page.startIndex, page.head]).toEqual([300, 9, 270, []])
  expect(column(page, 0)).toEqual(Array.from({ length: 30 }, (_, i) => 30 - i))
  expect(page.data[0]![3]).toMatchObject({
    name: 'N',
    value: String(2n ** 60n + 29n),
    fieldInfo: { type: FieldType.INT64, isSystemField: false, isRequired: false },
  })
  // No object has the key 301. Only such an empty page fills its head, so that a table can still
  // show its columns.
  const none = await attributes.getLayerAttribute(layer, 0, 30, { filter: 'OvID=301' })
  expect([none.total, none.head.map(({ name }) => name)]).toEqual([0, ['OvID', 'NAME', 'DEPTH', 'N']])
})

test('a layer that shows a part of its dataset has tables, counts and statistics of that part', async () => {
  // Keeps 1 to 10 and 296 to 300, 15 objects in all.
  const filter = 'DEPTH <= 10 or DEPTH > 295'
  session.change((map) => ({
    ...map,
    layers: map.layers.map((each) => ({ ...each, filter }) as typeof each),
  }))
  const page = await attributes.getLayerAttribute(layer, 0, 30, { filter: 'DEPTH DESC' })
  expect([page.total, ...column(page, 0).slice(4, 7)]).toEqual([15, 296, 10, 9])
  // The caller's "or" must not reach past the layer's filter: object 20 stays out, which leaves 8.
  // The first ten objects already bring all 7 names, and of the W6 only object 7 is in the part.
  const totals = [
    attributes.getLayerAttribute(layer, 0, 0, { filter: 'OvID<9 or OvID=20' }),
    attributes.getLayerAttribute(layer, 0, 1e11, { groupBy: 'NAME' }),
    attributes.searchLayerAttribute(layer, { key: 'W6' }, 0, 30),
  ]
  expect((await Promise.all(totals)).map(({ total }) => total)).toEqual([8, 7, 1])
  const { MIN, SUM, VARIANCE } = StatisticMode
  const found = [MIN, SUM, VARIANCE].map((mode) => attributes.statistic(layer, false, 'DEPTH', mode))
  // The five deep wells have a mean of 298. The variance divides by the count: 285280 / 15.
  expect(await Promise.all(found)).toEqual([1, 55 + 298 * 5, expect.closeTo(19018.6667, 3)])
})

test('whoever reads on in a sorted table passes no record over, whatever is edited meanwhile', async () => {
  const read = (page: number) => attributes.getLayerAttribute(layer, page, 100, { filter: 'DEPTH ASC' })
  const seen = column(await read(0), 0)
  // Object 5 moves from the first page to the end. If the next page were cut from the new order,
  // the object at row 100 would slip to row 99 and never be read.
  await attributes.setLayerFieldInfo(layer, [{ name: 'DEPTH', value: 999 }], { filter: 'OvID=5' })
  seen.push(...column(await read(1), 0), ...column(await read(2), 0))
  expect(new Set(seen).size).toBe(300)
  // Reading the first page again takes up the new order.
  expect(column(await read(0), 0)).not.toContain(5)
})

test('the page with an object is found in any order, also after an edit has moved it', async () => {
  // With one row to a page, the start index is the position of the object itself.
  const pageWith = async (id: number) => {
    const page = await attributes.getLayerAttribute(layer, 0, 1, { filter: 'DEPTH DESC', pageWith: id })
    return [...column(page, 0), page.startIndex]
  }
  expect(await pageWith(300)).toEqual([300, 0])
  await attributes.setLayerFieldInfo(layer, [{ name: 'DEPTH', value: 0 }], { filter: 'OvID=300' })
  // With depth 0 object 300 comes last, at 299. Object 301 does not exist, so the page that was
  // asked for, the first, comes instead.
  expect(await Promise.all([300, 299, 301].map(pageWith))).toEqual([
    [300, 299],
    [299, 0],
    [299, 0],
  ])
})

test('distinct values are counted without sending rows', async () => {
  // The huge page size asks for everything, yet only the count comes back.
  const page = await attributes.getLayerAttribute(layer, 0, 1e11, { groupBy: 'NAME' })
  expect([page.total, page.data.length]).toEqual([7, 0])
})

test('searches look at every field, within the selection too', async () => {
  const all = await attributes.searchLayerAttribute(layer, { key: 'w6' }, 0, 5)
  // Case does not matter: w6 finds W6.
  expect([all.total, column(all, 0)]).toEqual([42, [7, 14, 21, 28, 35]])
  selectionOf(session).set([[layer, [21, 3, 7]]])
  const selected = await attributes.getSelectionAttributeByLayer(layer, 0, 30)
  // The rows come in the order of their keys, not in that of the selection. Object 3 is a W2, so
  // the search below leaves it out.
  expect(column(selected, 0)).toEqual([3, 7, 21])
  expect(column(await attributes.searchSelectionAttribute(layer, 'W6', 0, 30), 0)).toEqual([7, 21])
  await attributes.setLayerFieldInfo(layer, [{ name: 'NAME', value: 'ÉCOLE [5] ^*' }], { filter: 'OvID=9' })
  // Signs that a pattern would take for "anything" are looked for as they are.
  const totals = ['école [', '] ^', '^', '?', '%', '[]', 'w_', '1152921504606846976'].map((key) =>
    attributes.searchLayerAttribute(layer, { key }, 0, 5).then(({ total }) => total),
  )
  // Case is ignored for É too. The last key is 2^60 in full and must match one object; rounded
  // numbers would make its neighbours match as well.
  expect(await Promise.all(totals)).toEqual([1, 1, 1, 0, 0, 0, 0, 1])
})

// Each row gives the field, the new value, whether it is taken, and what the cell holds
// afterwards. DEPTH has 16 bits, so 32767 is the last value that fits, and a refused one leaves
// 300 in place. Quotes in a text are kept as they are.
test.each<[string, Value, boolean, unknown]>([
  ['DEPTH', '32767', true, 32767],
  ['DEPTH', 40000, false, 300],
  ['DEPTH', 'deep', false, 300],
  ['NAME', "Robert'); DROP TABLE Wells;--", true, "Robert'); DROP TABLE Wells;--"],
  ['N', '9223372036854775807', true, '9223372036854775807'],
])('%s takes %s: %s', async (name, value, fits, kept) => {
  const params = { filter: 'OvID=300' }
  expect(await attributes.setLayerFieldInfo(layer, [{ name, value }], params)).toBe(fits)
  const { data } = await attributes.getLayerAttribute(layer, 0, 1, params)
  expect(data[0]!.find((cell) => cell.name === name)!.value).toBe(kept)
})

test('fields come with their default and go again; kept and doubled names are refused', async () => {
  const add = (name: string) =>
    attributes.addAttributeFieldInfo(layer, false, {
      name,
      caption: 'State',
      type: FieldType.TEXT,
      maxLength: 10,
      required: true,
      defaultValue: "it's new",
    })
  // "depth" doubles DEPTH, as case does not count. Names kept for the system and an empty one are
  // refused with false, not with an error.
  expect(await Promise.all(['STATE', 'ovText', 'depth', 'OID', ''].map(add))).toEqual([
    ...[true, false, false, false, false],
  ])
  // The last row of the last page is object 300. Its cell 4 follows OvID, NAME, DEPTH and N, and
  // shows that existing objects get the default too.
  const { data } = await attributes.getLayerAttribute(layer, 9, 30)
  expect(data[29]![4]).toMatchObject({
    name: 'STATE',
    value: "it's new",
    fieldInfo: { caption: 'State', length: 10, isRequired: true, defaultValue: "it's new" },
  })
  expect(await attributes.removeRecordsetFieldInfo(layer, false, 'STATE')).toBe(true)
  expect(await attributes.removeRecordsetFieldInfo(layer, false, 'OvID')).toBe(false)
  expect((await attributes.getLayerAttribute(layer, 0, 1)).data[0]).toHaveLength(4)
})

// For 1 to 300 the sum is 300 * 301 / 2 and the variance (300² - 1) / 12, divided by the count and
// not by one less.
test.each([
  ['MAX', 300],
  ['MIN', 1],
  ['SUM', 45150],
  ['AVERAGE', 150.5],
  ['VARIANCE', 89999 / 12],
  ['STDDEVIATION', Math.sqrt(89999 / 12)],
] as const)('%s of the depths is %d', async (mode, value) => {
  expect(await attributes.statistic(layer, false, 'DEPTH', StatisticMode[mode])).toBeCloseTo(value, 9)
  // Text fields are refused in all these modes, MAX and MIN included.
  await expect(attributes.statistic(layer, false, 'NAME', StatisticMode[mode])).rejects.toThrow('no numbers')
})
