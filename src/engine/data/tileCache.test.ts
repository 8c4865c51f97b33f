/*
 * Feeds `readTileCache` small indexes written as text. `index` supplies a valid one, so that a
 * case names only what differs from it. One table checks what is read, the other what is refused.
 */
import { expect, test } from 'vitest'
import { readTileCache } from './tileCache'

const index = ({
  system = 'EPSG:4326',
  box = [9, 49, 10, 50],
  ending = 'png',
  side = 256,
  sets = [['0', 0.3515625]],
} = {}) =>
  `<?xml version="1.0"?><TileMap version="1.0.0"><SRS>${system}</SRS>
  <BoundingBox minx="${box[0]}" miny="${box[1]}" maxx="${box[2]}" maxy="${box[3]}"/>
  <TileFormat width="${side}" height="${side}" mime-type="image/png" extension="${ending}"/>
  <TileSets>${sets.map(([folder, pixel]) => `<TileSet href="${folder}" units-per-pixel="${pixel}" order="0"/>`).join('')}</TileSets></TileMap>`

// Levels follow from the pixel size, not the folder's name: 180 / 256 / 0.3515625 = 2, whose log2
// is level 1. The metre case lists its finer level first to check the sorting.
test.each([
  // Some programs begin to count one level later.
  [
    'degrees',
    {},
    {
      grid: 'degrees',
      levels: [{ level: 1, folder: '0' }],
      bounds: { left: 9, bottom: 49, right: 10, top: 50 },
    },
  ],
  [
    'degrees in larger tiles',
    { side: 512, sets: [['7', 180 / 512 / 128]] },
    { levels: [{ level: 7, folder: '7' }] },
  ],
  [
    'metres',
    {
      system: 'EPSG:3857',
      box: [0, 0, 1113194.9079, 1118889.9749],
      sets: [
        ['3', 19567.8792],
        ['2', 39135.7585],
      ],
    },
    {
      grid: 'mercator',
      levels: [
        { level: 2, folder: '2' },
        { level: 3, folder: '3' },
      ],
      bounds: { right: expect.closeTo(10, 5), top: expect.closeTo(10, 5) },
    },
  ],
])('knows where the tiles of a cache in %s lie', (_, written, known) => {
  expect(readTileCache(index(written as Parameters<typeof index>[0]))).toMatchObject(known)
})

// Each case breaks one rule alone: 0.7 still rounds to level 0, so only the folder's name is at
// fault there.
test.each([
  ['a folder above', { sets: [['../../User', 0.7]] }],
  ['another system', { system: 'EPSG:25832' }],
  ['no pictures', { ending: 'html' }],
  ['an area without size', { box: [9, 49, 9, 50] }],
])('refuses an index with %s', (_, written) => {
  expect(() => readTileCache(index(written as Parameters<typeof index>[0]))).toThrow("can't be read")
})
