/*
 * Runs the room check against a grid in memory and a stubbed storage estimate: tiles written by
 * the sampling make the data file grow, and that growth decides between refusal and success.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { DatasetType } from '../../codes/DatasetType'
import { unknownSystem } from '../../geometry/crs'
import { createRasterDataset } from '../defineDataset'
import { MemoryHandle } from '../storage/MemoryHandle'
import { refuseWithoutRoom, sampledSize } from './refuseWithoutRoom'
import { withDatasource } from './withDatasource'

afterEach(() => vi.unstubAllGlobals())

test('a picture is refused only when what it really holds finds no room', async () => {
  // Leaves 40 MB free. The upper bound of 48 MB, doubled to 96 MB, exceeds that, so both cases go
  // on to sampling.
  vi.stubGlobal('navigator', { storage: { estimate: async () => ({ quota: 60e6, usage: 20e6 }) } })
  const size = { width: 3000, height: 2000 }
  const bounds = { left: 0, right: 3000, bottom: 0, top: 2000 }
  /** A grid that has values in some of its columns. */
  const bring = (filled: number) =>
    withDatasource(
      new MemoryHandle(),
      async (file) => {
        const spec = { name: 'Dem', type: DatasetType.GRID, crs: unknownSystem, bounds, bands: 1, ...size }
        createRasterDataset(file, spec)
        const take = (column: number, row: number, { width, height }: typeof size) => {
          // Sampling asks for full tiles even at the right and lower edges, so the part is cut to
          // the grid.
          const part = {
            ...{ column, row },
            width: Math.min(width, size.width - column),
            height: Math.min(height, size.height - row),
          }
          const cells = new Float32Array(part.width * part.height).fill(column < filled ? 7 : Number.NaN)
          return file.writeCells(file.table('Dem'), part, [cells])
        }
        // Four bytes for each cell, and twice that while it comes in.
        await refuseWithoutRoom(size.width * size.height * 8, () => sampledSize(file, size, take))
      },
      true,
    )
  // Full: 24 MB of cells, doubled to 48 MB, is too much; the code rounds up to whole gigabytes.
  await expect(bring(3000)).rejects.toMatchObject({ name: 'NeedsRoom', code: '1 GB' })
  // Half filled, about 24 MB doubled fits.
  await expect(bring(1500)).resolves.toBeUndefined()
})
