import { Moved } from '@/platform/worker/channel'
import type { RasterBlock, ViewBlock } from '../data/types'
import type { Bounds, Position } from '../geometry/types'
import { between } from './between'
import { extrude } from './extrude'
import type { HouseLook } from './types'

export interface HouseOrder {
  block: ViewBlock
  /** Metres above the ground: of every house, or by the field of this name in the block. */
  height: string | number
  /** The field counts floors, each as high as this. */
  floorHeight?: number
  color: string
  /** Of the height, what the roof takes: like `height`. */
  roofHeight?: string | number
  roof?: string
  objects?: readonly HouseLook[]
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

export function buildHouses(order: HouseOrder): Moved<BuiltHouses> {
  const { block, height, floorHeight = 1, color, roofHeight = 0, middle, ground } = order
  const count = block.ids.length
  const floors = new Float32Array(count)
  const roofs = new Float32Array(count)
  const measured = heightsIn(block, height, usual / floorHeight)
  const heightOf = (object: number) => measured(object) * floorHeight
  const roofOf = heightsIn(block, roofHeight, 0)
  const groundAt = ground ? between(ground.heights, ground.bounds) : () => 0
  for (let object = 0; object < count; object++) {
    let [least, most] = [Infinity, -Infinity]
    for (let n = block.parts[block.objects[object]]; n < block.parts[block.objects[object + 1]]; n++) {
      const level = groundAt(block.coordinates[n * 2], block.coordinates[n * 2 + 1]) || 0
      least = Math.min(least, level)
      most = Math.max(most, level)
    }
    floors[object] = least - footing
    // On a slope a house is as high as it looks from the middle of its ground.
    roofs[object] = (least + most) / 2 + heightOf(object)
  }
  const standing = (object: number) => {
    const [floor, roof] = [floors[object], roofs[object]]
    return { floor, roof, eaves: roof - Math.min(roofOf(object), heightOf(object)) }
  }
  const own = new Map(order.objects?.map((look) => [look.id, look]))
  const usualColors = { walls: rgb(color), roofs: rgb(order.roof ?? color) }
  const colorsOf = (object: number) => {
    const look = own.get(block.ids[object]!)
    if (look?.hidden) return null
    return look?.color ? { walls: rgb(look.color), roofs: rgb(look.color) } : usualColors
  }
  const model = extrude(block, middle, standing, colorsOf)
  return new Moved({ model, floors, roofs }, [model.buffer, floors.buffer, roofs.buffer])
}

const rgb = (color: string) =>
  [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16)) as [number, number, number]

/** What has no height, or none above the ground, stands as high as one floor. */
const usual = 3

function heightsIn(
  { values }: ViewBlock,
  height: string | number,
  otherwise: number,
): (object: number) => number {
  if (typeof height === 'number') return () => height
  const column = values[height]
  return (object) => {
    const { numbers, texts } = column ?? { numbers: [] }
    const value = texts ? Number.parseFloat(texts[numbers[object]] ?? '') : numbers[object]
    return value > 0 ? value : otherwise
  }
}
