import { expect, test } from 'vitest'
import { FieldType } from '../../../codes/FieldType'
import { mapPositions } from '../../../geometry/mapPositions'
import { plainField } from '../../plainField'
import { MemoryHandle } from '../../storage/MemoryHandle'
import { eachFeature } from '../eachFeature'
import { storeFeatures } from '../storeFeatures'
import { withDatasource } from '../withDatasource'
import { gpxObject } from './gpxLines'
import { readGpx } from './readGpx'

const point = (x: number, time?: string) =>
  `<trkpt lat="50" lon="${x}"><ele>212</ele>${time ? `<time>${time}</time>` : ''}</trkpt>`
const parts = [
  [point(10, '2026-03-01T09:05:00.000Z'), point(11), point(12, '2026-03-01T09:05:02.500Z')],
  [point(20, '2026-03-01T10:00:00.000Z'), point(21, '2026-03-01T10:00:01.000Z')],
]
const track = `<trk><name>Round</name>
${parts.map((points) => `<trkseg>${points.join('')}</trkseg>\n`).join('')}</trk>
`

test('each point of a track keeps its time on the way in and out', async () => {
  const read = readGpx(() => ['<gpx>', track, '</gpx>'])
  const written = await withDatasource(
    new MemoryHandle(),
    (file) => {
      storeFeatures(read, file, 'walk', false)
      const table = file.table('walk')
      const [walk] = eachFeature(file, table)
      expect(walk!.values).toEqual({ name: 'Round', time: '2026-03-01T09:05:00.000Z' })
      const moved = mapPositions(walk!.geometry!, ([x, y, height]) => [x!, y! + 1, height!])
      file.write((writer) => writer.update(table, walk!.id, { ...walk!, geometry: moved, values: {} }))
      return [...eachFeature(file, table)].map((feature) => gpxObject(feature, table.fields))
    },
    true,
  )
  expect(written).toEqual([track.replaceAll('lat="50"', 'lat="51"')])
})

test('a track of one point is one, and heights that a receiver did not know lie between the others', () => {
  const place = (x: number, height?: number) =>
    `<trkpt lat="50" lon="${x}">${height === undefined ? '' : `<ele>${height}</ele>`}</trkpt>`
  const segments = [[place(1, 10), place(2), place(3, 20)], [place(4)]]
  const text = `<gpx><trk>${segments.map((points) => `<trkseg>${points.join('')}</trkseg>`).join('')}</trk></gpx>`
  const [track] = readGpx(() => [text]).read()
  expect(track!.geometry!.coordinates).toEqual([
    [
      [1, 50, 10],
      [2, 50, 15],
      [3, 50, 20],
    ],
    [
      [4, 50, 20],
      [4, 50, 20],
    ],
  ])
})

test('what a waypoint says beside its place goes out where the format wants it, and comes back', () => {
  const values = {
    ...{ 'No. 1': 'a', 'No_ 1': 'b', sat: '7', time: 'noon', hdop: '1.5', name: 'Gate', number: '3' },
    ...{ link1_href: 'https://a.example/?x=1&y=2', link1_text: 'Plan', link2_href: 'b.jpg' },
  }
  const fields = Object.keys(values).map((name) => plainField(name, FieldType.TEXT))
  const geometry = { type: 'Point' as const, coordinates: [10, 50] }
  const text = gpxObject({ id: 1, geometry, values }, fields)
  expect(text.match(/<(?!ogr)\w+/g)!.join('')).toBe('<wpt<name<link<text<link<sat<hdop<extensions')
  const [back] = readGpx(() => [`<gpx>${text}</gpx>`]).read()
  const { 'No. 1': one, 'No_ 1': other, ...others } = values
  expect(back!.values).toEqual({ ...others, 'No._1': one, No__1: other })
})

test('values that lie deeper among the extensions are found, and none takes the place of its own', () => {
  const more =
    '<extensions><a:Point><a:Depth>5</a:Depth></a:Point><b:color>red</b:color><b:name>x</b:name></extensions>'
  const [point] = readGpx(() => [`<gpx><wpt lat="50" lon="10"><name>Gate</name>${more}</wpt></gpx>`]).read()
  expect(point!.values).toEqual({ name: 'Gate', Depth: '5', color: 'red', name_extension: 'x' })
})

test('what has no usable place stays behind, and so do further values of single points: both are told', () => {
  const more = '<extensions><a:More><a:hr>86</a:hr></a:More></extensions>'
  const text = `<gpx><wpt lat="" lon="10"/><wpt lat="50" lon="10"/><wpt lon="10"/><trk><trkseg>
${point(1)}<trkpt lat="NaN" lon="2"/><trkpt lat="50" lon="3"><ele>212</ele>${more}</trkpt></trkseg></trk></gpx>`
  const read = readGpx(() => [text])
  expect([...read.read()].map(({ geometry }) => geometry!.coordinates)).toEqual([
    [10, 50],
    [
      [
        [1, 50, 212],
        [3, 50, 212],
      ],
    ],
  ])
  expect(read.lost).toEqual({ objects: 2, values: ['hr'] })
})

test('a track that was cut off is damaged, also after a whole point', () => {
  const text = '<gpx><trk><name/><trkseg/><trkseg><trkpt lat="1" lon="2"></trkpt>'
  expect(() => [...readGpx(() => [text]).read()]).toThrow('in the middle')
  const [track] = readGpx(() => [`${text}</trkseg></trk></gpx>`]).read()
  expect(track!.geometry!.coordinates).toEqual([
    [
      [2, 1],
      [2, 1],
    ],
  ])
})

test('what is broken takes nothing else along, and endless depth is damage', () => {
  const text = '<gpx><wpt lat="1" lon="2"><name>a</wpt><wpt lat="3" lon="4"><name>b</name></wpt></gpx>'
  expect([...readGpx(() => [text]).read()].map(({ values }) => values)).toEqual([
    { name: 'a' },
    { name: 'b' },
  ])
  const deep = `<gpx><wpt lat="1" lon="2">${'<a>'.repeat(9999)}</wpt></gpx>`
  expect(() => [...readGpx(() => [deep]).read()]).toThrow(expect.objectContaining({ name: 'Damaged' }))
})

test.each([
  ['beginnings of tags', '<a '.repeat(2 ** 20), 'in the middle'],
  ['values', `${'<a>1</a>'.repeat(3e5)}</trk></gpx>`],
  ['segments', `${`<trkseg>${point(1, '2026-03-01T09:05:00Z')}</trkseg>`.repeat(2e5)}</trk></gpx>`],
])('hundreds of thousands of %s in one track take no longer than elsewhere', (_, rest, failure = '') => {
  const read = () => [...readGpx(() => [`<gpx><trk>${rest}`]).read()]
  if (failure) expect(read).toThrow(failure)
  else expect(read()).toHaveLength(1)
})
