import { expect, test } from 'vitest'
import { FieldType } from '../../codes/FieldType'
import { Systems } from '../../geometry/systems/Systems'
import { MemoryHandle } from '../storage/MemoryHandle'
import { fromGeoJson, readGeoJson } from './geoJson'
import { storeFeatures } from './storeFeatures'
import { withDatasource } from './withDatasource'

const systems = await Systems.open()
const point = '{"type":"Point","coordinates":[1,2]}'
const shape = { type: 'Point', coordinates: [1, 2] }
const feature = (more: string, geometry = point) => `{"type":"Feature",${more}"geometry":${geometry}}`

test.each<[string, string, unknown[]]>([
  ['a mere shape', point, [{ geometry: shape, values: {} }]],
  [
    'shapes gathered in one another, over several lines',
    `{"type":"GeometryCollection",\n"geometries":[${point},{"type":"GeometryCollection","geometries":[${point}]}]}`,
    [
      { geometry: shape, values: {} },
      { geometry: shape, values: {} },
    ],
  ],
  [
    'what stands among nothings',
    `{"features":[null, ${feature('')},null,\nnull,${feature('', `{"type":"GeometryCollection","geometries":[null,${point}]}`)}, null]}`,
    [
      { geometry: shape, values: {} },
      { geometry: shape, values: {} },
    ],
  ],
  [
    'one object over several lines',
    feature('\n"properties":{"A":1},\n'),
    [{ geometry: shape, values: { A: 1 } }],
  ],
  [
    'ids, unless a field has that name',
    `${feature('"id":"way/7","properties":null,')}\n${feature('"id":8,"properties":{"ID":"x"},')}`,
    [
      { geometry: shape, values: { id: 'way/7' } },
      { geometry: shape, values: { ID: 'x' } },
    ],
  ],
  [
    'a line and a gathering that are nowhere',
    feature('"properties":{"A":1},', '{"type":"LineString","coordinates":[]}') +
      `\n${feature('"properties":{"A":2},', '{"type":"GeometryCollection","geometries":[]}')}`,
    [
      { geometry: null, values: { A: 1 } },
      { geometry: null, values: { A: 2 } },
    ],
  ],
  [
    'a number that is none',
    feature('"properties":{"A":NaN,"B":"\\"NaN"},'),
    [{ geometry: shape, values: { A: null, B: '"NaN' } }],
  ],
  [
    'objects behind a sign each',
    `\x1e${point}\n\x1e${point}\n`,
    [
      { geometry: shape, values: {} },
      { geometry: shape, values: {} },
    ],
  ],
])('%s comes in', (_, text, objects) => {
  expect([...readGeoJson(() => [text], systems).read()]).toEqual(objects)
})

test('objects come in whole wherever their text is cut', () => {
  const values = { 'A "{': '"features":[{\\', coordinates: '[[1,2],"}"]', B: '{"coordinates":[1.5,[2]]}' }
  const properties = `{"A \\"{":"\\"features\\":[{\\\\","coordinates":[[1,2],"}"],"B":{"coordinates":[1.5,[2]]}}`
  const text = `{"more":[{}], "features" : [ ${feature(`"properties":${properties},`)} ,\n${feature('')}],"crs":null}`
  for (let size = 1; size < 60; size++) {
    const blocks = text.match(new RegExp(`.{1,${size}}`, 'gs'))!
    expect([...readGeoJson(() => blocks, systems).read()], `${size}`).toEqual([
      { geometry: shape, values },
      { geometry: shape, values: {} },
    ])
  }
})

test('values of other names before the objects, and a text that never ends, are looked through once', () => {
  const others = Array.from({ length: 4e5 }, (_, number) => `"${number}":{"a":"12345678"}`).join()
  const text = `{${others},"features":[${feature('')}]}`
  expect([...readGeoJson(() => [text], systems).read()]).toHaveLength(1)
  const endless = ['{"a":"', ...Array<string>(100).fill('\\n'.repeat(2 ** 19))]
  expect(() => [...readGeoJson(() => endless, systems).read()]).toThrow('in the middle')
})

test.each([
  ['a name', '"name","properties":{"name":"urn:ogc:def:crs:EPSG::25832"}'],
  ['a mere number', '"EPSG","properties":{"code":25832}'],
])('%s says in which system a collection is, also behind its objects', (_, said) => {
  const text = `{"type":"FeatureCollection","features":[${feature('')}],"crs":{"type":${said}}}`
  expect(fromGeoJson(text, systems).crs.code).toBe(25832)
})

test.each<[string, number, string]>([
  ['a day', FieldType.DATETIME, '"2026-03-01"'],
  ['a moment', FieldType.DATETIME, '"2026-03-01T09:05:00+02:00"'],
  ['what no calendar knows', FieldType.TEXT, '"2026-02-30"'],
  ['a whole number', FieldType.INT32, '2'],
  ['a number beyond all whole ones', FieldType.DOUBLE, '1.5e300'],
])('%s makes a field of type %i', (_, type, value) => {
  expect(fromGeoJson(feature(`"properties":{"A":${value}},`), systems).fields).toMatchObject([{ type }])
})

test('more fields than a dataset can have are refused with that reason', async () => {
  const values = Array.from({ length: 2000 }, (_, number) => `"k${number}":1`)
  const file = readGeoJson(() => [feature(`"properties":{${values}},`)], systems)
  const store = withDatasource(new MemoryHandle(), (into) => storeFeatures(file, into, 'tags', false), true)
  await expect(store).rejects.toMatchObject({ code: 'many-fields' })
})

test.each<[string, string, () => Iterable<string>]>([
  ['broken-places', 'a text as coordinate', () => [feature('', '{"type":"Point","coordinates":["1","2"]}')]],
  ['too-long', 'more than a text can hold', () => Array(5).fill(`{${'x'.repeat(2 ** 27)}`)],
])('%s is the reason to refuse %s', (code, _, blocks) => {
  const read = () => JSON.stringify([...readGeoJson(blocks, systems).read()])
  expect(read).toThrow(expect.objectContaining({ code }))
})
