/*
 * Sends small TIFF samples, each packed in another way, through unpacking and then through the
 * library into a data file held in memory, and compares a few cells with the known colours. The
 * place and the hidden cells are compared too, as both must survive the directories being written
 * anew. Files that can't be unpacked must fail with the right reason instead.
 */
import { readFileSync } from 'node:fs'
import { beforeAll, expect, test } from 'vitest'
import { Systems } from '../../../geometry/systems/Systems'
import { MemoryHandle } from '../../storage/MemoryHandle'
import { Library } from '../Library'
import { readRaster } from '../readRaster'
import { withDatasource } from '../withDatasource'
import { heldBytes } from './joinedBytes'
import { unpackedTiff } from './unpackedTiff'

let library: Library
beforeAll(async () => {
  library = await Library.load()
})

const systemIn = async (text: string) => (await Systems.open()).ofText(text)!
const sample = (name: string) => readFileSync(`${import.meta.dirname}/samples/${name}.tif`)

/** Takes a picture in and answers its place, and the cells in the middle of its red, its blue and its hidden strip. */
const takeIn = (bytes: Uint8Array) =>
  withDatasource(
    new MemoryHandle(),
    async (file) => {
      // The library gets the unpacked view under the name that it is told to open, so it never
      // meets the packed pieces.
      const files = { 'x.tif': await unpackedTiff(heldBytes(bytes), library) }
      await readRaster(library, 'GTiff', 'x.tif', files, file, 'x', systemIn, () => {})
      const table = file.table('x')
      // The samples were made with these corners, and 40 by 24 is their size, so each cell that is
      // read is one cell of the sample.
      const bounds = { left: 500000, right: 500040, bottom: 5500000, top: 5500024 }
      const { bands } = await file.raster(table).read({ bounds, crs: table.crs, width: 40, height: 24 })
      // Row 20 lies in the second row of tiles, which starts at 16, so a wrong place of a later
      // piece would show as well.
      const strips = [8, 24, 36].map((column) => bands.map((band) => band[20 * 40 + column]!))
      return { system: table.crs.code, strips }
    },
    true,
  )

const [red, blue, black] = [
  [220, 30, 40],
  [20, 60, 220],
  [0, 0, 0],
]
/**
 * Hidden cells are read back as this, in every band.
 */
const none = Number.NaN

test.each([
  ['tiles', [red, blue, [none, none, none]]],
  ['strips', [red, blue, black]],
  ['bands', [red, blue, black]],
  ['webp', [red, blue, black]],
  ['zstd', [red, blue, black]],
  ['lerc', [[220], [none], [0]]],
  ['lercInDeflate', [[220], [none], [0]]],
])('packed %s keep their colours, their place and what they hide', async (name, wanted) => {
  const { system, strips } = await takeIn(sample(name))
  expect(system).toBe(32632)
  // Packing as a photo changes colours a little.
  const off = strips.flat().map((value, i) => Math.abs(value - wanted.flat()[i]!))
  // Differences up to 4 become 0, so 217 for 220 passes, while 210 leaves a 10 that fails. NaN is
  // not `<= 4` and stays, and `value * 0` is NaN just where a hidden cell is wanted, so holes must
  // match too.
  expect(off.map((by) => (by <= 4 ? 0 : by))).toEqual(wanted.flat().map((value) => value * 0))
})

// The bytes come from functions, so a sample is read only when its test runs.
test.each([
  ['a packing that nobody here knows', () => sample('lzma'), 'UnknownPacking'],
  ['a picture that ends in the middle', () => sample('tiles').subarray(0, -900), 'Damaged'],
])('%s is refused with its reason', async (_, bytes, reason) => {
  await expect(takeIn(bytes())).rejects.toMatchObject({ name: reason })
})
