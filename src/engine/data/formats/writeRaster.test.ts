/*
 * Takes small pictures through a whole round: the library makes a file from raw cells, the file is
 * read into a data file, and a new file is written from that. Most tests send the result round a
 * second time, because only reading the new file proves that what was written means the same. What
 * is compared are the cells, classes and opacity that the data file answers, not the bytes of the
 * files.
 */
import { beforeAll, expect, test } from 'vitest'
import { unknownSystem } from '../../geometry/crs'
import { MemoryHandle } from '../storage/MemoryHandle'
import { deviceBytes } from './deviceBytes'
import { Library } from './Library'
import { readRaster } from './readRaster'
import { withDatasource } from './withDatasource'
import { rasterFormats, rasterTables, writeRaster } from './writeRaster'

/**
 * One library serves all tests. Its files have fixed names, such as `/cells`, so a later picture
 * overwrites those of an earlier one.
 */
let library: Library
beforeAll(async () => {
  library = await Library.load()
})

/**
 * Enough for six bands of six cells. As 7 and 6 differ, each band begins with another number: the
 * first holds 0 to 5, the second 6, 0, 1, 2, 3, 4, and the third 5, 6, 0, 1, 2, 3.
 */
const cells = Array.from({ length: 36 }, (_, cell) => cell % 7)

/**
 * In GDAL's order: left edge, cell width, turn, top edge, turn, cell height. The height is
 * negative as rows go down from the top.
 */
const northUp = [500000, 10, 0, 5500000, 0, -10]

/** Three by two cells in some bands, as another program wrote them. */
function picture(kind: string, bands: string[], place = northUp): Record<string, Uint8Array> {
  const { files } = library
  const text = bands.map(
    (more, band) => `<VRTRasterBand dataType="Byte" band="${band + 1}" subClass="VRTRawRasterBand">${more}
<SourceFilename relativetoVRT="1">cells</SourceFilename><ImageOffset>${band * 6}</ImageOffset>
<PixelOffset>1</PixelOffset><LineOffset>3</LineOffset></VRTRasterBand>`,
  )
  // Every band reads from this one file, band `n` from byte `n * 6` on, with three bytes to a row.
  files.writeFile('/cells', Uint8Array.from(cells))
  const whole = `<VRTDataset rasterXSize="3" rasterYSize="2"><GeoTransform>${place}</GeoTransform>${text.join('')}</VRTDataset>`
  files.writeFile('/picture.vrt', new TextEncoder().encode(whole))
  const source = library.open('/picture.vrt', ['VRT'])
  library.translate('GDALTranslate', [source], `/made.${kind}`, ['-of', rasterFormats[kind]!.driver])
  library.close(source)
  // The names of classes lie in a file beside the picture, which has to travel with it or they
  // would be lost.
  const names = [`made.${kind}`, ...(bands[0]?.includes('<Category') ? [`made.${kind}.aux.xml`] : [])]
  return Object.fromEntries(names.map((name) => [name, files.readFile(`/${name}`)]))
}

function opened(bytes: Uint8Array) {
  const handle = new MemoryHandle()
  handle.write(bytes, { at: 0 })
  return deviceBytes(handle)
}

/** Takes a picture into a data file and out again. Answers what the data file has of it, and the new files. */
async function thereAndBack(kind: string, given: Record<string, Uint8Array>, to = kind) {
  const stored = new MemoryHandle()
  // A path is the index of its handle, which is how `contentOf` finds the bytes again. The work
  // gets a copy of the list, so `free` keeps its order whatever is taken from that copy.
  const free = Array.from({ length: 8 }, (_, number) => ({ path: `${number}`, handle: new MemoryHandle() }))
  const places = [...free]
  const files = Object.fromEntries(Object.entries(given).map(([name, bytes]) => [name, opened(bytes)]))
  // The tables and the cells must be fetched in here, as the data file is closed afterwards. Its
  // bytes stay in `stored`, from which `writeRaster` then reads.
  const { tables, kept } = await withDatasource(
    stored,
    async (file) => {
      await readRaster(
        library,
        rasterFormats[kind]!.driver,
        `made.${kind}`,
        files,
        file,
        'picture',
        async () => unknownSystem,
        () => {},
      )
      const table = file.table('picture')
      // Three by two over the full bounds gives each stored cell once, so results can be compared
      // cell by cell.
      const area = { bounds: table.bounds!, crs: table.crs, width: 3, height: 2 }
      return { tables: await rasterTables(file, table, places), kept: await file.raster(table).read(area) }
    },
    true,
  )
  const made = writeRaster(library, to, deviceBytes(stored), tables, 'made', places)
  const contentOf = ({ name, path }: (typeof made)[number]) => {
    const { handle } = free[Number(path)]!
    const bytes = new Uint8Array(handle.getSize())
    handle.read(bytes, { at: 0 })
    return [name, bytes]
  }
  return { kept, back: Object.fromEntries(made.map(contentOf)) as typeof given }
}

test.each(['tif', 'img'])(
  'cells with more digits than 32 bits have keep them in and out (%s)',
  async (kind) => {
    const { files } = library
    // Numbers of 32 bits lie 0.25 apart at this size, so 4,123,456.789 would come back as
    // 4,123,456.75. Cell 7 is a hole, the second cell of the second band.
    const values = Float64Array.from({ length: 12 }, (_, n) => (n === 7 ? Number.NaN : 4_123_456.789 + n))
    files.writeFile('/long', new Uint8Array(values.buffer))
    // A cell takes 8 bytes here, so a row takes 24 and a band 48.
    const bands = [0, 1].map(
      (band) => `<VRTRasterBand dataType="Float64" band="${band + 1}" subClass="VRTRawRasterBand">
<NoDataValue>nan</NoDataValue><SourceFilename relativetoVRT="1">long</SourceFilename>
<ImageOffset>${band * 48}</ImageOffset><PixelOffset>8</PixelOffset><LineOffset>24</LineOffset></VRTRasterBand>`,
    )
    const whole = `<VRTDataset rasterXSize="3" rasterYSize="2"><GeoTransform>${northUp}</GeoTransform>${bands.join('')}</VRTDataset>`
    files.writeFile('/long.vrt', new TextEncoder().encode(whole))
    const source = library.open('/long.vrt', ['VRT'])
    library.translate('GDALTranslate', [source], `/made.${kind}`, ['-of', rasterFormats[kind]!.driver])
    library.close(source)
    const { kept, back } = await thereAndBack(kind, { [`made.${kind}`]: files.readFile(`/made.${kind}`) })
    // The new file goes in once more, so digits lost in writing would show as well as those lost
    // in reading.
    const again = await thereAndBack(kind, back)
    for (const { bands } of [kept, again.kept])
      expect(bands.flatMap((band) => [...band])).toEqual([...values])
  },
)

// The file holds 0, 1, 2 and then 3, 4, 5. Where it begins in the south, its second row is the
// upper one, hence 3, 4, 5 first; where it begins in the east, each row is turned round. All three
// cover the same area.
test.each<[string, number[], number[]]>([
  ['south', [500000, 10, 0, 5499980, 0, 10], [3, 4, 5, 0, 1, 2]],
  ['south-east', [500030, -10, 0, 5499980, 0, 10], [5, 4, 3, 2, 1, 0]],
  ['north-east', [500030, -10, 0, 5500000, 0, -10], [2, 1, 0, 5, 4, 3]],
])('a picture that begins in the %s lies as it should', async (_, place, upright) => {
  const { kept, back } = await thereAndBack('tif', picture('tif', [''], place))
  expect([...kept.bands[0]!]).toEqual(upright)
  library.files.writeFile('/back.tif', back['made.tif']!)
  const source = library.open('/back.tif', ['GTiff'])
  // Whatever corner the given file began with, the new one begins in the upper left.
  expect(library.describe(source, 'GDALInfo')).toMatchObject({ geoTransform: northUp })
  library.close(source)
})

test('a picture of six bands comes out again with all of them', async () => {
  const { back } = await thereAndBack('tif', picture('tif', Array(6).fill('')))
  const { kept } = await thereAndBack('tif', back)
  // All 36 numbers in one row also prove the order of the bands, since each begins with another
  // number.
  expect(kept.bands.flatMap((band) => [...band])).toEqual(cells)
})

test.each(['tif', 'img'])(
  'a classified picture (%s) keeps its classes, their colours and names',
  async (kind) => {
    // Only one of them has room for colours that hide a part of what lies below.
    const [blue, alpha] = kind === 'img' ? ['#0000FF80', 128] : ['#0000FF', 255]
    // Value 0 also occurs in the cells but has no name, and so is not among the classes expected.
    const classes = [
      { value: 1, color: '#00FF00', name: 'Wood & wold' },
      { value: 2, color: blue, name: 'Water' },
    ]
    // The position in the list is the cell value: 0 is black, 1 green, 2 blue, and 253 more fill
    // the palette up to 256.
    const colors = ['0,0,0,255', '0,255,0,255', `0,0,255,${alpha}`, ...Array<string>(253).fill('0,0,0,255')]
    const entries = colors.map((color) => {
      const parts = color.split(',').map((part, n) => `c${n + 1}="${part}"`)
      return `<Entry ${parts.join(' ')}/>`
    })
    // Names count from 0 too, so the empty first one keeps the others at 1 and 2.
    const names =
      '<CategoryNames><Category/><Category>Wood &amp; wold</Category><Category>Water</Category></CategoryNames>'
    const table = `<ColorInterp>Palette</ColorInterp><ColorTable>${entries.join('')}</ColorTable>${names}`
    const first = await thereAndBack(kind, picture(kind, [table]))
    const second = await thereAndBack(kind, first.back)
    for (const { kept } of [first, second]) {
      expect([...kept.bands[0]!]).toEqual(cells.slice(0, 6))
      expect(kept.classes).toEqual(classes)
    }
  },
)

test('whole numbers with a scale and an offset become the values that they stand for', async () => {
  const bands = [
    '<NoDataValue>3</NoDataValue><Offset>100</Offset><Scale>0.5</Scale>',
    '<NoDataValue>3</NoDataValue><Offset>0</Offset><Scale>-10</Scale>',
    '<NoDataValue>3</NoDataValue>',
  ]
  // Each is the offset plus the cell times the scale: 4 in the first band gives 100 + 4 * 0.5 =
  // 102, and 6 in the second gives -60. The 3 that stands for no data is compared before scaling,
  // so it becomes a hole and not 101.5.
  const values = [
    [100, 100.5, 101, Number.NaN, 102, 102.5],
    [-60, 0, -10, -20, Number.NaN, -40],
    [5, 6, 0, 1, 2, Number.NaN],
  ]
  const first = await thereAndBack('tif', picture('tif', bands))
  const second = await thereAndBack('tif', first.back)
  for (const { kept } of [first, second]) expect(kept.bands.map((band) => [...band])).toEqual(values)
})

test('a picture that hides only a part of what lies below it stays so', async () => {
  const bands = ['Red', 'Green', 'Blue', 'Alpha'].map((colour) => `<ColorInterp>${colour}</ColorInterp>`)
  const first = await thereAndBack('tif', picture('tif', bands))
  const second = await thereAndBack('tif', first.back)
  for (const { kept } of [first, second]) {
    // The fourth band is the opacity, not a colour: its cells 18 to 23 hold 4, 5, 6, 0, 1, 2. The
    // one with 0 is hidden, so all three colours have a hole there, while 1 is still seen.
    expect([...kept.opacity!]).toEqual([4, 5, 6, 0, 1, 2])
    expect(kept.bands.map((band) => [...band])).toEqual([
      [0, 1, 2, Number.NaN, 4, 5],
      [6, 0, 1, Number.NaN, 3, 4],
      [5, 6, 0, Number.NaN, 2, 3],
    ])
  }
})

test('a scanned map is seen through where its colours are', async () => {
  const opacities = [255, 128, 0]
  // Red equals the cell value, so the first band read back shows which entry each cell took. Only
  // the first three entries differ in opacity.
  const entries = Array.from(
    { length: 256 },
    (_, n) => `<Entry c1="${n}" c2="9" c3="${255 - n}" c4="${opacities[n] ?? 255}"/>`,
  )
  const colours = `<ColorInterp>Palette</ColorInterp><ColorTable>${entries.join('')}</ColorTable>`
  const { kept } = await thereAndBack('img', picture('img', [colours]))
  expect([...kept.opacity!]).toEqual([255, 128, 0, 255, 255, 255])
  // Value 2 has opacity 0 and becomes a hole; value 1, half seen, keeps its colour.
  expect([...kept.bands[0]!]).toEqual([0, 1, Number.NaN, 3, 4, 5])
})

test('a scanned plan in black and white is a picture, not a grid of classes', async () => {
  const bit = '<Metadata domain="IMAGE_STRUCTURE"><MDI key="NBITS">1</MDI></Metadata>'
  const { kept } = await thereAndBack('tif', picture('tif', [bit]))
  // One bit holds 0 or 1, so the cells from 1 to 5 all end as the same white, 255.
  expect([kept.classes, [...kept.bands[0]!]]).toEqual([undefined, [0, 255, 255, 255, 255, 255]])
})

test('holes of a picture stay holes in a format that has no place for them', async () => {
  const hole = '<NoDataValue>0</NoDataValue>'
  const given = await thereAndBack('tif', picture('tif', [hole]), 'img')
  // The 0 is a hole by now, no longer a number.
  expect([...given.kept.bands[0]!]).toEqual([Number.NaN, 1, 2, 3, 4, 5])
  expect(Object.keys(given.back)).toEqual(['made.img'])
  const { kept } = await thereAndBack('img', given.back)
  // Equal as a whole, so the hole has come through the other format without a file beside it.
  expect(kept).toEqual(given.kept)
})
