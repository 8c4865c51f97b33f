/*
 * Holds the way of maps and layers to XML and back to its promises: nothing is lost, files follow
 * the account, and text that can't be relied on is refused. One large document, `full`, feeds the
 * tests; most write it, alter the text or the account, and read it again. The tests that need
 * altered text start from one string, written once while the module loads, so an error in writing
 * there fails the whole file and not a single test. Each replacement works on its own copy of that
 * string, which leaves the tests independent of their order.
 */
import { expect, test } from 'vitest'
import { webMercator } from '../geometry/crs'
import { documentFromXml, documentToXml, layerFromXml, layerToXml } from './documentXml'
import { changeLayer } from './layerTree'
import { sameParts } from './sameParts'
import type { Style } from './style'
import type { MapDocument } from './types'

/**
 * Without a slash at the end: the writer cuts off the folder's length plus one, which turns the
 * server of `Field` into `Data/Datasource/Field.pqb`.
 */
const account = '/Quorvi/User/anna'

/**
 * 0.1 + 0.2 and 1 / 3 have no short decimal form, so they come back equal only if numbers are
 * written with all their digits. The quotes within the font name have to survive inside an
 * attribute.
 */
const style: Style = {
  marker: { symbol: 31, size: 4.2, color: '#C03A2B', angle: 0.1 + 0.2, opacity: 0.5 },
  line: { symbol: 2, width: 0.35, color: null, opacity: 1 },
  fill: { symbol: 0, color: '#F0EDE1', back: null, opacity: 1 / 3, gradient: 'square' },
  text: {
    font: '"Noto Sans", 宋体',
    size: 3,
    color: '#000000',
    angle: -90,
    bold: true,
    italic: false,
    underline: true,
    strikeout: false,
    shadow: true,
    outline: false,
  },
}
const common = { visible: true, minScale: 0, maxScale: 25000, opacity: 0.75 }

/** Every kind of layer, and no setting at its usual value. */
const full: MapDocument = {
  name: 'Höhe & "Tiefe" <1>',
  crs: {
    name: 'Own grid',
    definition: 'PROJCS["Own",GEOGCS["x"]]',
    transformation: { method: 9606, parameters: [0, 0, 4.5, 0, 0, 0.554, 0.219] },
  },
  view: { center: [447854.53125, 4416836.352, 12], scale: 2500, angle: 30, slant: 45 },
  settings: {
    background: '#1E477C',
    colorMode: 3,
    fixedColors: { 1: 20, 12: -35.5 },
    antialias: false,
    overlap: true,
    fixedMarkerAngle: false,
    fixedTextAngle: false,
    fixedTextOrientation: true,
    visibleScalesEnabled: true,
    visibleScales: [1000, 5000.5],
    dynamicProjection: false,
    clip: { left: -1e-7, bottom: 2, right: 1e21, top: 4 },
  },
  datasources: [
    { alias: 'Field', server: '/Quorvi/User/anna/Data/Datasource/Field.pqb', engineType: 219 },
    { alias: 'tianditu', server: 'https://tiles.example/vec_c/wmts', engineType: 23, driver: 'WMTS' },
  ],
  layers: [
    {
      ...common,
      kind: 'group',
      name: 'Works',
      caption: ' two\nlines\t\r\n and \u0001 \ud83d ',
      layers: [
        { ...common, kind: 'group', name: 'Empty', caption: '', layers: [] },
        {
          ...common,
          kind: 'vector',
          name: 'Roads@Field',
          caption: 'Roads &amp; paths &#10;',
          alias: 'Field',
          dataset: 'Roads',
          type: 3,
          editable: true,
          selectable: false,
          snapable: true,
          style,
          filter: "POP > 10 and NAME like 'a%'",
        },
      ],
    },
    {
      ...common,
      kind: 'raster',
      name: 'Height@Field',
      caption: 'Height',
      alias: 'Field',
      dataset: 'Height',
      type: 83,
      brightness: -20,
      contrast: 30,
      displayMode: 1,
      stretchType: 5,
      noData: null,
    },
    { ...common, kind: 'tiles', name: 'vec@tianditu', caption: 'vec', alias: 'tianditu', dataset: 'vec' },
    {
      ...{ ...common, kind: 'tiles', name: 'Parks@Town', caption: 'Parks', alias: 'Town', dataset: 'Parks' },
      source: {
        address: 'https://maps.example/wmts?layer=Parks&tilematrix={z}&tilerow={y}&tilecol={x}',
        grid: 'degrees',
        levels: [{ name: 'web:0', pixel: 0.7, left: -180, top: 90, side: 256 }],
        bounds: { left: 10, bottom: 50, right: 11, top: 51 },
      },
    },
  ],
}

test('a map with every kind of layer and setting goes there and back unchanged', () => {
  const text = documentToXml(full, account)
  expect(documentFromXml(text, account)).toEqual(full)
  // `toEqual` passes over properties that are undefined; comparing the second text with the first
  // also catches a change in the order or spelling of what is written.
  expect(documentToXml(documentFromXml(text, account), account)).toBe(text)
})

test('a layer alone goes there and back unchanged, with its online source but no file', () => {
  // Taken by position: the file has to stay first among the datasources of `full`, and the online
  // source second.
  const [file, online] = full.datasources
  for (const layer of full.layers) {
    const shared = layerFromXml(layerToXml({ layer, datasources: [file, online] }))
    expect(shared).toEqual({ layer, datasources: [online] })
  }
})

test('a map opens in another account with the files of that account', () => {
  // The text holds only the part of the path below the first account, and reading puts the new
  // folder before it.
  const moved = documentFromXml(documentToXml(full, account), '/Quorvi/User/ben')
  expect(moved.datasources[0].server).toBe('/Quorvi/User/ben/Data/Datasource/Field.pqb')
})

test('a file elsewhere is named only as long as it is open', () => {
  const server = '/Quorvi/User/Customer/Data/Datasource/Shared.pqb'
  const document = { ...full, datasources: [{ alias: 'Shared', server, engineType: 219 }] }
  const text = documentToXml(document, account)
  // A path outside the account is written whole. It is accepted because the map of open files has
  // the same path under the same alias; without that entry it is resolved within the account's
  // folder, which throws.
  expect(documentFromXml(text, account, new Map([['Shared', server]]))).toEqual(document)
  expect(() => documentFromXml(text, account)).toThrow('leaves its folder')
})

const text = documentToXml(full, account)
// No message is expected here, so an error from any stage counts as a refusal, be it the parser,
// the version check or a single entry.
test.each([
  ['a file above the account', text.replace('Data/Datasource/Field.pqb', '../ben/Data/x.pqb')],
  ['half a file', text.slice(0, text.length / 2)],
  ['a document type', text.replace('<map', '<!DOCTYPE map [<!ENTITY x "y">]>\n<map')],
  ['another version', text.replace('<map version="1"', '<map version="2"')],
  ['an unknown kind of layer', text.replace('<tiles ', '<cloud ')],
  ['a layer without a dataset', text.replace('dataset="Roads"', '')],
  ['a scale that is no number', text.replace('scale="2500"', 'scale="wide"')],
  ['a colour with a script in it', text.replace('#1E477C', 'url(x)')],
  ['nothing', ''],
])('refuses %s', (_, changed) => {
  // `replace` answers the same text when it finds nothing. This tells a pattern that no longer
  // fits the written form from a reader that accepts too much.
  expect(changed).not.toBe(text)
  expect(() => documentFromXml(changed, account)).toThrow()
})

test('what a later application has added stays in the file, also when the map is changed or a tool cancelled here', () => {
  const look = '<glow color="#FFFFFF"><step at="1"/></glow>'
  const later = text
    .replace('antialias=', 'fog="a &amp; b" antialias=')
    .replace(/(<vector [^>]*>)/, `$1${look}`)
    .replace('<line ', '<line dashes="2 1" ')
  const read = documentFromXml(later, account)
  // Matches loosely, since what was read may carry the unknown entries besides all that `full`
  // has.
  expect(read).toMatchObject(full)
  const changed = changeLayer(read, 'Works/Roads@Field', (layer) => ({ ...layer, caption: 'Ways' }))
  // The clone consists of new objects, so whatever hangs on the identity of those that were read
  // doesn't come with it and has to be regained through `sameParts`.
  for (const document of [changed, sameParts(structuredClone(read), changed)]) {
    const written = documentToXml(document, account)
    // The same character as the `&amp;` that was put in, in the writer's own spelling.
    expect(written).toContain('fog="a &#38; b"')
    expect(written).toContain('dashes="2 1"')
    // Line breaks and the blanks around them go first, so that the nested element is found however
    // the writer indents it.
    expect(written.replace(/\s*\n\s*/g, '')).toContain(look)
  }
})

test("a setting that older files don't have is what it is in a new map; one that only they have is left", () => {
  // One replacement makes both cases: `antialias` is missing and takes the value of a new map,
  // true, which differs from the false in `full`; `magnifier` is read and dropped.
  const older = documentFromXml(text.replace('antialias="false"', 'magnifier="true"'), account)
  expect(older).toEqual({ ...full, settings: { ...full.settings, antialias: true } })
})

test('does not write a number that could not be read again', () => {
  const broken = { ...full, view: { ...full.view, scale: Number.NaN } }
  expect(() => documentToXml(broken, account)).toThrow("can't be kept")
})

test('a common system keeps its code', () => {
  // `full` has a system without a code, so the optional `code` entry is put to the test only here.
  const document = { ...full, crs: webMercator }
  expect(documentFromXml(documentToXml(document, account), account).crs).toEqual(webMercator)
})
