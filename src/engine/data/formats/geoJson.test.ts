import { expect, test } from 'vitest'
import { FieldType } from '../../codes/FieldType'
import { Systems } from '../../geometry/systems/Systems'
import { readGeoJson } from './geoJson'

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
])('%s comes in', (_, text, objects) => {
  expect([...readGeoJson(() => [text], systems).read()]).toEqual(objects)
})

test('days and moments are dates; what no calendar knows is a text', () => {
  const days = '"d":"2026-03-01","t":"2026-03-01T09:05:00+02:00","no":"2026-02-30"'
  const { described } = readGeoJson(() => [feature(`"properties":{${days}},`)], systems)
  expect([...described!.values()].map(({ type }) => type)).toEqual([
    FieldType.DATETIME,
    FieldType.DATETIME,
    FieldType.TEXT,
  ])
})

test.each<[string, string, () => Iterable<string>]>([
  ['broken-places', 'a text as coordinate', () => [feature('', '{"type":"Point","coordinates":["1","2"]}')]],
  ['too-long', 'more than a text can hold', () => Array(5).fill('x'.repeat(2 ** 27))],
])('%s is the reason to refuse %s', (code, _, blocks) => {
  expect(() => readGeoJson(blocks, systems)).toThrow(expect.objectContaining({ code }))
})
