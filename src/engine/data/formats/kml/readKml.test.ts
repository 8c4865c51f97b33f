/*
 * Checks readKml on texts cut into blocks, and that what kmlLines writes can be read again.
 * Reading is lazy: the descriptions of fields fill up while the generator runs, and the losses are
 * set only at its end. The tests therefore spread read() into an array before they look at either.
 */
import { expect, test } from 'vitest'
import { FieldType } from '../../../codes/FieldType'
import { plainField } from '../../plainField'
import { MemoryHandle } from '../../storage/MemoryHandle'
import { eachFeature } from '../eachFeature'
import { momentsOf } from '../moments'
import { storeFeatures } from '../storeFeatures'
import { withDatasource } from '../withDatasource'
import { betweenFolders, kmlEnd, kmlStart, placemark } from './kmlLines'
import { readKml } from './readKml'

/**
 * The style is found in two steps, from "#both" over its normal pair to "#red". The link called
 * "More" must not rename the folder "Day 1". The track's heights are all 0 and therefore dropped,
 * whereas the height 3 of the single point stays.
 */
const document = `<?xml version="1.0"?>
<kml xmlns="http://www.opengis.net/kml/2.2" xmlns:gx="http://www.google.com/kml/ext/2.2"><Document>
<Schema name="s" id="s"><SimpleField type="double" name="DEPTH"/></Schema>
<Style id="red"><LineStyle><color>800000ff</color><width>2</width></LineStyle></Style>
<StyleMap id="both"><Pair><key>normal</key><styleUrl>#red</styleUrl></Pair></StyleMap>
<Folder><name>Days</name><Folder><name>Day 1</name><NetworkLink><name>More</name></NetworkLink>
<Placemark><name>A &amp; B</name><description><![CDATA[<b>old</b>]]></description><styleUrl>#both</styleUrl>
<ExtendedData><Data name="Code"><value>007</value></Data></ExtendedData>
<gx:Track><when>2026-03-01T09:05:00Z</when><when>2026-03-01T09:06:00Z</when><gx:coord>10 50 0</gx:coord><gx:coord>11 51 0</gx:coord></gx:Track></Placemark>
<Placemark><MultiGeometry>
<Point><coordinates>1,2,3</coordinates></Point>
<Polygon><outerBoundaryIs><LinearRing><coordinates>0,0 0,9 9,9 0,0</coordinates></LinearRing></outerBoundaryIs></Polygon>
</MultiGeometry></Placemark>
</Folder></Folder><Placemark><MultiGeometry><Point><coordinates>1,2</coordinates></Point><Point><coordinates>3,4</coordinates></Point></MultiGeometry></Placemark><Placemark><name>nowhere</name></Placemark><Placemark><TimeStamp><when>2026-03-01</when></TimeStamp><Point><coordinates>4, 5</coordinates></Point></Placemark></Document></kml>`

/** Files arrive in blocks that end anywhere. */
const blocks = (text: string) => () => text.match(/.{1,61}/gs)!

test('marks are read with their values, their looks and all their shapes', () => {
  const ring = [
    [0, 0],
    [0, 9],
    [9, 9],
    [0, 0],
  ]
  const file = readKml(blocks(document))
  const folder = 'Days/Day 1'
  const marks = [...file.read()]
  expect(momentsOf(marks[0]!)).toEqual(['2026-03-01T09:05:00.000Z', '2026-03-01T09:06:00.000Z'])
  // The colour 800000ff is alpha, blue, green, red: opacity 128 / 255 and #FF0000. Two pixels are
  // 2 * 25.4 / 96, about 0.53 mm. The placemark with a point and a polygon becomes two objects
  // with the same values, the one with two points a single MultiPoint.
  expect(marks).toEqual([
    {
      geometry: {
        type: 'LineString',
        coordinates: [
          [10, 50],
          [11, 51],
        ],
      },
      original: expect.any(Uint8Array),
      values: { folder, Code: '007', name: 'A & B', description: '<b>old</b>' },
      style: { line: { color: '#FF0000', opacity: 128 / 255, width: expect.closeTo(0.53, 2) } },
    },
    { geometry: { type: 'Point', coordinates: [1, 2, 3] }, values: { folder } },
    { geometry: { type: 'MultiPolygon', coordinates: [[ring]] }, values: { folder } },
    {
      geometry: {
        type: 'MultiPoint',
        coordinates: [
          [1, 2],
          [3, 4],
        ],
      },
      values: {},
    },
    { geometry: null, values: { name: 'nowhere' } },
    { geometry: { type: 'Point', coordinates: [4, 5] }, values: { timestamp: '2026-03-01' } },
  ])
  // Written without fields, the mark carries only its track, so this compares the times after a
  // way out and back.
  const again = readKml(
    blocks([kmlStart('Days', []), placemark({ ...marks[0]!, id: 1 }, []), kmlEnd].join('')),
  )
  expect(momentsOf([...again.read()][0]!)).toEqual(momentsOf(marks[0]!))
  expect(file.described?.get('DEPTH')).toMatchObject({ name: 'DEPTH' })
  // Without its last 200 characters the text stops inside the placemark of two points. The error
  // comes only when the generator is run, hence the spread.
  expect(() => [...readKml(blocks(document.slice(0, -200))).read()]).toThrow('in the middle')
})

// The first two texts are no valid JSON once plainPositions has wrapped them, so they take the
// slower way in placesIn. The third is read at once, but has 3 positions; closed adds the first
// again, and without that the ring would be dropped, as one needs more than 3.
test.each([
  ['a comma after each', '0,0,0, 0,9,0, 9,9,0, 0,0,0,'],
  ['a blank after each comma', '0, 0 0, 9 9, 9 0, 0'],
  ['no end where it began', '0,0 0,9 9,9'],
])('a ring whose positions have %s is whole', (_, coordinates) => {
  const ring = `<LinearRing><coordinates>${coordinates}</coordinates></LinearRing>`
  const text = `<kml><Placemark><Polygon><outerBoundaryIs>${ring}</outerBoundaryIs></Polygon></Placemark></kml>`
  const [region] = [...readKml(blocks(text)).read()]
  // String flattens all nesting, so a height left in place would show up as an additional number.
  expect(String(region!.geometry!.coordinates)).toBe('0,0,0,9,9,9,0,0')
})

test('a folder ends where it says, whatever its elements are called by and what was taken out', () => {
  const mark = '<k:Placemark><k:Point><k:coordinates>1,2</k:coordinates></k:Point></k:Placemark>'
  // The comment holds a mark and the end of a folder. If either counted, there would be a third
  // mark, or the folder would end too early.
  const text = `<k:kml><k:Folder><k:name>A</k:name>${mark}<!-- ${mark}</k:Folder> --></k:Folder>${mark}</k:kml>`
  expect([...readKml(blocks(text)).read()].map(({ values }) => values)).toEqual([{ folder: 'A' }, {}])
})

test('yes and no go out as digits, which other programs need, and come back', () => {
  const fields = [plainField('FLAG', FieldType.BOOLEAN)]
  const geometry = { type: 'Point' as const, coordinates: [1, 2] }
  // Values come back as the texts "1" and "0"; that they mean yes and no is told by the type that
  // kmlStart declared.
  const marks = [true, false].map((FLAG) => placemark({ id: 1, geometry, values: { FLAG } }, fields))
  const file = readKml(blocks([kmlStart('Wells', fields), ...marks, kmlEnd].join('')))
  expect([...file.read()].map(({ values }) => values)).toEqual([{ FLAG: '1' }, { FLAG: '0' }])
  expect(file.described?.get('FLAG')?.type).toBe(FieldType.BOOLEAN)
})

test('placemarks lie in their folders when they go out', () => {
  const marks = ['', 'A & B', 'A & B', 'C'].map((folder, id) => ({ id, geometry: null, values: { folder } }))
  // Four marks need five calls: the undefined at the end closes the last folder, and marks[-1] is
  // undefined before the first.
  const lines = [...marks, undefined].map((mark, place) => betweenFolders(marks[place - 1], mark))
  const begin = (name: string) => `<Folder>\n<name>${name}</name>\n`
  const end = '</Folder>\n'
  expect(lines).toEqual(['', begin('A &#38; B'), '', end + begin('C'), end])
})

test('where a track has a gap it has no position, and what it says of single points is named', () => {
  // The second position is empty and the third no number. Both go together with their times, which
  // leaves minutes 1 and 4. Such gaps don't count as lost objects, but the heart rates are
  // reported, as they are not kept for each point.
  const track = `<kml><Placemark><gx:Track>${[1, 2, 3, 4].map((minute) => `<when>2026-03-01T09:0${minute}:00Z</when>`).join('')}
<gx:coord>10 50 7</gx:coord><gx:coord></gx:coord><gx:coord>11 NaN 7</gx:coord><gx:coord>12 52 7</gx:coord>
<ExtendedData><SchemaData><gx:SimpleArrayData name="heartrate"><gx:value>86</gx:value></gx:SimpleArrayData></SchemaData></ExtendedData>
</gx:Track></Placemark></kml>`
  const file = readKml(blocks(track))
  // Taking the first mark straight from the generator would stop it before it sets what was lost,
  // so the array is needed here.
  const [walk] = [...file.read()]
  const positions = [
    [10, 50, 7],
    [12, 52, 7],
  ]
  expect(walk!.geometry).toEqual({ type: 'LineString', coordinates: positions })
  expect(momentsOf(walk!)).toEqual(['2026-03-01T09:01:00.000Z', '2026-03-01T09:04:00.000Z'])
  expect(file.lost).toEqual({ objects: 0, values: ['heartrate'] })
})

test('a field takes all its values, also those that its description has no place for', async () => {
  const mark = (depth: string) =>
    `<Placemark><ExtendedData><SchemaData><SimpleData name="DEPTH">${depth}</SimpleData></SchemaData></ExtendedData><Point><coordinates>1,2</coordinates></Point></Placemark>`
  // The schema promises whole numbers, yet 2.5 has to be stored unrounded beside 7.
  const schema = '<Schema name="s"><SimpleField type="int" name="DEPTH"/></Schema>'
  const file = readKml(blocks(`<kml>${schema}${mark('7')}${mark('2.5')}</kml>`))
  const stored = await withDatasource(
    new MemoryHandle(),
    (into) => {
      storeFeatures(file, into, 'wells', false)
      return [...eachFeature(into, into.table('wells'))].map(({ values }) => values.DEPTH)
    },
    true,
  )
  expect(stored).toEqual([7, 2.5])
})

test('marks come in whole wherever their text is cut, also with blanks in the last tag', () => {
  const mark = (name: string) =>
    `<Placemark id="${name}">\n<name>${name}</name><Point><coordinates>1,2</coordinates></Point></Placemark\n>`
  // Mark b lies in a comment and must not appear. The empty Placemark still counts as an object,
  // one without a name.
  const text = `${mark('a')}<!-- ${mark('b')} --><Folder><Placemark/>${mark('c')}</Folder >${mark('d')}</kml>`
  // A named mark is 91 characters long, so each of these sizes cuts every one of them at least
  // once; size 1 cuts within every tag.
  for (let size = 1; size < 60; size++) {
    const blocks = ['<kml>', ...text.match(new RegExp(`.{1,${size}}`, 'gs'))!]
    const names = [...readKml(() => blocks).read()].map(({ values }) => values.name)
    expect(names, `${size}`).toEqual(['a', undefined, 'c', 'd'])
  }
})
