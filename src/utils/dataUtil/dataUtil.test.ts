/*
 * Checks the helpers for names, addresses, colours, numbers, sorting, copies and XML through the
 * folder's index, mostly as tables of input and expected result. The helpers run on real language
 * packs and the runtime's own `Intl` and `URL`, with nothing faked. Only the language pack is
 * shared between tests, and it is loaded before the first of them.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { getLanguage, loadLanguage } from '@/language'
import {
  angleTransfer,
  ChineseToNumber,
  checkIpPort,
  cloneObj,
  colorHex,
  colorRgba,
  compare,
  deepClone,
  getFileNameWithOutExt,
  getLegalName,
  getNameByURL,
  isLegalName,
  isLegalURL,
  NumberWithThousandSep,
  proposedName,
  pySegSort,
  xml2js,
} from '.'

beforeAll(() => loadLanguage('CN'))

describe('names', () => {
  // The place of a character decides the reason: "#" in front breaks the rule for beginnings,
  // further on it is an illegal character. Blanks at the ends are left out first, so " map "
  // passes and a name of blanks alone counts as empty.
  test.each([
    ['map_1', undefined],
    ['地图 1', undefined],
    ['', 'ERROR_INFO_EMPTY'],
    ['_map', 'ERROR_INFO_START_WITH_A_LETTER'],
    ['1road', 'ERROR_INFO_START_WITH_A_LETTER'],
    ['#road', 'ERROR_INFO_START_WITH_A_LETTER'],
    ['map#1', 'ERROR_INFO_ILLEGAL_CHARACTERS'],
    ['路（北）', 'ERROR_INFO_ILLEGAL_CHARACTERS'],
    ['x"y', 'ERROR_INFO_ILLEGAL_CHARACTERS'],
    ['x\\y', 'ERROR_INFO_ILLEGAL_CHARACTERS'],
    [' \u3000\u00A0\u200B', 'ERROR_INFO_EMPTY'],
    [' map ', undefined],
  ] as const)('%j is refused for: %s', (name, fault) => {
    const error = fault && getLanguage('EN').Prompt[fault]
    // `toEqual` passes over undefined properties, so a bare `{ result: true }` matches too.
    expect(isLegalName(name, 'EN')).toEqual({ result: !fault, error })
  })

  // Each forbidden character turns into a blank and runs of blanks shrink to one. "Data" goes in
  // front only if the rest still can't stand as a name, as with a leading digit or nothing left.
  test.each([
    ['Wells_2 north', 'Wells_2 north'],
    ['Tovela, residents', 'Tovela residents'],
    ['plan (old).final', 'plan old final'],
    ['2026-05-14', 'Data 2026-05-14'],
    ['_1', 'Data _1'],
    ['x%22y ', 'x y'],
    ['...', 'Data'],
    ['路（北）', '路 北'],
    ['آبار (\u2068حقل\u2069)', 'آبار حقل'],
  ])('%j is proposed as %j, which is taken', (wanted, name) => {
    expect(proposedName(wanted)).toBe(name)
    expect(isLegalName(name).result).toBe(true)
  })

  test('a name that no file can bear is refused', () => {
    // The characters themselves are legal, so length is the only ground for refusal.
    expect(isLegalName('字'.repeat(70), 'EN').error).toBe('This name is too long.')
  })

  test('the reason is Chinese unless a language is given', () => {
    expect(isLegalName('').error).toBe(getLanguage('CN').Prompt.ERROR_INFO_EMPTY)
  })

  // The first text is cut to "Road (north)——1" before blanks, dashes and brackets go. With
  // `remove` given, only that text goes after the cut.
  test.each([
    [' 12 Road (north)——1 ', undefined, 'Roadnorth1'],
    ['1 Road.xml', '.xml', 'Road'],
    ['道路 (北)', undefined, '道路北'],
  ])('%j becomes a legal name', (text, remove, name) => {
    expect(getLegalName(text, remove)).toBe(name)
  })

  // Without a separator the text comes back whole, extension included.
  test.each([
    ['/a/b/road.map.xml', 'road'],
    ['C:\\maps\\road.xml', 'road'],
    ['road.xml', 'road.xml'],
  ])('%s leads to %s', (url, name) => {
    expect(getNameByURL(url)).toBe(name)
  })

  test('only the last extension goes', () => {
    expect(['road.map.xml', 'road'].map(getFileNameWithOutExt)).toEqual(['road.map', 'road'])
  })
})

describe('addresses', () => {
  test.each([
    ['https://maps.example.org/a b?x=1', true],
    ['http://192.168.1.10:8090/services', true],
    ['javascript:open("http://www.example.org")', false],
    ['see http://www.example.org', false],
    ['java\nscript:alert(1)//http://www.example.org', false],
    ['ftp://www.example.org', false],
    ['http://localhost', false],
    ['http://', false],
  ])('%j opens as a web page: %s', (url, result) => {
    expect(isLegalURL(url).result).toBe(result)
  })

  test.each([
    ['192.168.1.10:8090', true],
    ['192.168.1.10:809', true],
    ['192.168.1.256:8090', false],
    ['192.168.1.10:80', false],
    ['192.168.1.10:65535', false],
    ['http://192.168.1.10:8090', false],
  ])('%s is an address with a port: %s', (text, result) => {
    expect(checkIpPort(text)).toBe(result)
  })
})

// Short colours double each digit: "#ABC" becomes "#aabbcc", and aa is 170. Four digits are no
// colour here, so the text itself returns.
test.each([
  ['#ABC', { r: 170, g: 187, b: 204, a: 1 }],
  ['#0080ff', { r: 0, g: 128, b: 255, a: 1 }],
  ['Red', 'red'],
  ['#abcd', '#abcd'],
])('the colour %s reads as %j', (text, color) => {
  expect(colorRgba(text)).toEqual(color)
})

test('a colour is written with two digits for each channel', () => {
  expect(colorHex({ r: 0, g: 128, b: 255 })).toBe('#0080ff')
})

// Rounding comes before grouping: 999.999 becomes "1000.00", then "1,000". With -1 digits nothing
// is rounded.
test.each([
  [[1234567], '1,234,567'],
  [[1234.5], '1,234.50'],
  [[1234.001], '1,234'],
  [[1234.001, 2, false], '1,234.00'],
  [[1234.56, 0], '1,235'],
  [[999.999], '1,000'],
  [[0.1234567, -1], '0.1234567'],
  [[0.0000001], '0'],
  [[0], '0'],
  [[], '0'],
  [[-123456], '-123,456'],
] as [Parameters<typeof NumberWithThousandSep>, string][])('the number %j shows as %s', (input, shown) => {
  expect(NumberWithThousandSep(...input)).toBe(shown)
})

// The angle is rounded as a whole count of the smallest step, so 59.9999999999 carries over to 60°
// and never shows 60 seconds. The sign is kept apart, or -0.5 would lose it with its 0 degrees.
test.each([
  [30.5, undefined, `30°30'0"`],
  [30.5, 2, `30°30'0.00"`],
  [29.9, 6, `29°54'0.000000"`],
  [59.9999999999, 6, `60°0'0.000000"`],
  [12.3456789, 6, `12°20'44.444040"`],
  [-0.5, undefined, `-0°30'0"`],
])('the angle %d with %s decimals shows as %s', (degrees, digits, shown) => {
  expect(angleTransfer(degrees, digits)).toBe(shown)
})

// A leading 十 counts as one ten. In 一万亿 the 10,000 already summed is multiplied again by 亿, while
// in 一亿二千万 the 亿 stays and 2,000 × 10,000 is added.
test.each([
  ['十五', 15],
  ['一百零五', 105],
  ['三万五千', 35_000],
  ['十万', 100_000],
  ['一亿二千万', 120_000_000],
  ['一万亿', 1e12],
])('%s is %d', (text, value) => {
  expect(ChineseToNumber(text)).toBe(value)
})

// Whole texts are compared, not first characters, so 重庆 is placed by its reading in that word.
// Letters without texts are left out.
test('texts stand under the letter of their sound, all others under *', () => {
  expect(pySegSort(['张三', 'Zoe', '阿里', '重庆', '八达岭', '安徽', '7号'])).toEqual([
    { letter: '*', data: ['7号', 'Zoe'] },
    { letter: 'a', data: ['阿里', '安徽'] },
    { letter: 'b', data: ['八达岭'] },
    { letter: 'c', data: ['重庆'] },
    { letter: 'z', data: ['张三'] },
  ])
})

test('a copy shares nothing with its source', () => {
  const source = [{ cells: [{ value: 1 }], next: null }]
  const copy = cloneObj(source)
  copy[0].cells[0].value = 2
  expect(source).toEqual([{ cells: [{ value: 1 }], next: null }])
  expect(copy[0].next).toBeNull()
})

// `copyOnce` notes a copy before filling it; otherwise this layer would be followed without end.
test('a copy of data that refers to itself refers to itself', () => {
  const layer: { name: string; parent?: unknown } = { name: 'Roads' }
  layer.parent = layer
  const copy = deepClone(layer)
  expect(copy).not.toBe(layer)
  expect(copy.parent).toBe(copy)
})

// The entries stand in another order than in `one`, which must not matter, and NaN has to equal
// itself, which `===` would deny.
test.each([
  ['the same entries', { a: 1, b: Number.NaN }, true],
  ['another value', { a: 2, b: Number.NaN }, false],
  ['another key', { a: 1, c: undefined }, false],
  ['more', { a: 1, b: Number.NaN, c: 3 }, false],
])('a map compared with one of %s', (_, entries, isSame) => {
  const one = new Map<string, unknown>([
    ['b', Number.NaN],
    ['a', 1],
  ])
  expect(compare(one, new Map(Object.entries(entries)))).toBe(isSame)
})

// Values stay texts, so "007" keeps its zeros, and a repeated element becomes a list.
test('XML reads as a record', async () => {
  const scheme = `<?xml version="1.0"?><ColorScheme><Name>水 &#20013;</Name>
    <DataBlock><Red>007</Red></DataBlock><DataBlock><Red>8</Red></DataBlock></ColorScheme>`
  expect(await xml2js(scheme)).toEqual({
    ColorScheme: { Name: '水 中', DataBlock: [{ Red: '007' }, { Red: '8' }] },
  })
  await expect(xml2js('<ColorScheme><Name></ColorScheme>')).rejects.toThrow()
})
