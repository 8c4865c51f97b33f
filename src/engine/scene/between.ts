import type { RasterBlock, RasterQuery } from '../data/types'
import type { Bounds } from '../geometry/types'

type AskRaster = (query: RasterQuery) => Promise<RasterBlock>

/**
 * Heights between the middles of cells rise evenly, and go on beyond the outer ones as they are there. Cells without a
 * value don't count; where there are no others it is NaN.
 */
export function between({ width, height, bands: [heights] }: RasterBlock, bounds: Bounds) {
  const inside = (at: number, size: number) => Math.max(0, Math.min(size - 1, at))
  return (x: number, y: number): number => {
    const across = inside(((x - bounds.left) / (bounds.right - bounds.left)) * width - 0.5, width)
    const down = inside(((bounds.top - y) / (bounds.top - bounds.bottom)) * height - 0.5, height)
    const [column, row] = [Math.floor(across), Math.floor(down)]
    let [sum, weights] = [0, 0]
    for (const [right, below] of [
      [0, 0],
      [1, 0],
      [0, 1],
      [1, 1],
    ]) {
      const value = heights[inside(row + below, height) * width + inside(column + right, width)]
      const weight = Math.abs(1 - right - across + column) * Math.abs(1 - below - down + row)
      if (Number.isNaN(value)) continue
      sum += value * weight
      weights += weight
    }
    return weights > 0 ? sum / weights : Number.NaN
  }
}

/** A grid asked for more than it has: without this, its cells would be steps. `bounds` and `cell` are in degrees. */
export function smoothly(ask: AskRaster, bounds: Bounds, cell: number): AskRaster {
  return async (query) => {
    const { width, height, bounds: wanted, crs } = query
    const [stepX, stepY] = [(wanted.right - wanted.left) / width, (wanted.top - wanted.bottom) / height]
    if (stepX >= cell * 2) return ask(query)
    // Neighbours ask for the same cells, so that they meet.
    const down = (value: number, origin: number) => origin + (Math.floor((value - origin) / cell) - 1) * cell
    const [left, bottom] = [down(wanted.left, bounds.left), down(wanted.bottom, bounds.bottom)]
    const columns = Math.ceil((wanted.right - left) / cell) + 1
    const rows = Math.ceil((wanted.top - bottom) / cell) + 1
    const around = { left, bottom, right: left + columns * cell, top: bottom + rows * cell }
    const block = await ask({ bounds: around, crs, width: columns, height: rows })
    const heightAt = between(block, around)
    const heights = Float32Array.from({ length: width * height }, (_, n) =>
      heightAt(wanted.left + ((n % width) + 0.5) * stepX, wanted.top - (Math.floor(n / width) + 0.5) * stepY),
    )
    return { ...block, width, height, bands: [heights] }
  }
}
