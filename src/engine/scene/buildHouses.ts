import { Moved } from '@/platform/worker/channel'
import type { RasterBlock, ViewBlock } from '../data/types'
import type { Bounds, Position } from '../geometry/types'
import { extrude } from './extrude'

export interface HouseOrder {
  block: ViewBlock
  /** Metres above the ground: of every house, or by the field of this name in the block. */
  height: string | number
  color: string
  /** Around this place the model's metres count. */
  middle: Position
  /** Heights of the ground over these bounds, in degrees; without them it is flat. */
  ground?: { heights: RasterBlock; bounds: Bounds }
}

export interface BuiltHouses {
  model: Uint8Array<ArrayBuffer>
  /** Heights below and above, by feature. */
  floors: Float32Array
  roofs: Float32Array
}

/** How deep walls reach below the lowest ground that they meet: the drawn ground is coarser than the grid. */
const footing = 2

export function buildHouses({ block, height, color, middle, ground }: HouseOrder): Moved<BuiltHouses> {
  const count = block.ids.length
  const floors = new Float32Array(count)
  const roofs = new Float32Array(count)
  const heightOf = heightsIn(block, height)
  const groundAt = ground ? groundIn(ground.heights, ground.bounds) : () => 0
  for (let object = 0; object < count; object++) {
    let [least, most] = [Infinity, -Infinity]
    for (let n = block.parts[block.objects[object]]; n < block.parts[block.objects[object + 1]]; n++) {
      const level = groundAt(block.coordinates[n * 2], block.coordinates[n * 2 + 1])
      least = Math.min(least, level)
      most = Math.max(most, level)
    }
    floors[object] = least - footing
    // On a slope a house is as high as it looks from the middle of its ground.
    roofs[object] = (least + most) / 2 + heightOf(object)
  }
  const rgb = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16)) as [number, number, number]
  const standing = (object: number) => ({ floor: floors[object], roof: roofs[object] })
  const model = extrude(block, middle, standing, rgb)
  return new Moved({ model, floors, roofs }, [model.buffer, floors.buffer, roofs.buffer])
}

/** What has no height, or none above the ground, stands as high as one floor. */
const usual = 3

function heightsIn({ values }: ViewBlock, height: string | number): (object: number) => number {
  if (typeof height === 'number') return () => height
  const column = values[height]
  return (object) => {
    const { numbers, texts } = column ?? { numbers: [] }
    const value = texts ? Number.parseFloat(texts[numbers[object]] ?? '') : numbers[object]
    return value > 0 ? value : usual
  }
}

/** Between four cells, the ground rises evenly. Where the grid has no value, it is flat. */
function groundIn({ width, height, bands: [heights] }: RasterBlock, bounds: Bounds) {
  const cell = (column: number, row: number) => {
    const inside = (at: number, size: number) => Math.max(0, Math.min(size - 1, at))
    return heights[inside(row, height) * width + inside(column, width)] || 0
  }
  return (x: number, y: number): number => {
    const across = ((x - bounds.left) / (bounds.right - bounds.left)) * width - 0.5
    const down = ((bounds.top - y) / (bounds.top - bounds.bottom)) * height - 0.5
    const [column, row] = [Math.floor(across), Math.floor(down)]
    const [right, below] = [across - column, down - row]
    const upper = cell(column, row) * (1 - right) + cell(column + 1, row) * right
    const lower = cell(column, row + 1) * (1 - right) + cell(column + 1, row + 1) * right
    return upper * (1 - below) + lower * below
  }
}
