import { deflateSync } from 'node:zlib'

const side = 256
const kinds = 16

/** The tiles of the picture, pixel by pixel. */
export const photoTiles = () => Array.from({ length: kinds }, (_, kind) => tile(kind))

/** How its tiles are packed, and how that stores their colours, as TIFF files number it. */
const packings = { deflate: [8, 2], jpeg: [7, 6] } as const

/**
 * A picture from above in red, green and blue, as a tiled TIFF of so many tiles to a side. Few of them differ and the
 * others point to the same bytes: so the file is small, and as much work to read as any other.
 */
export function photoTiff(
  across: number,
  packing: keyof typeof packings = 'deflate',
  tiles = photoTiles().map((cells): Buffer => deflateSync(cells)),
): Buffer {
  const count = across * across
  const size = across * side
  const short = (...values: number[]) => ({ type: 3, width: 2, values })
  const long = (...values: number[]) => ({ type: 4, width: 4, values })
  const double = (...values: number[]) => ({ type: 12, width: 8, values })
  const places: number[] = []
  let at = 8
  for (const { length } of tiles) {
    places.push(at)
    at += length + (length % 2)
  }
  const kindOf = (_: unknown, tile: number) => (tile * 7 + Math.floor(tile / across)) % kinds
  const order = Array.from({ length: count }, kindOf)
  const tags: [number, ReturnType<typeof short>][] = [
    [256, long(size)],
    [257, long(size)],
    [258, short(8, 8, 8)],
    [259, short(packings[packing][0])],
    [262, short(packings[packing][1])],
    [277, short(3)],
    [284, short(1)],
    [322, long(side)],
    [323, long(side)],
    [324, long(...order.map((kind) => places[kind]!))],
    [325, long(...order.map((kind) => tiles[kind]!.length))],
    // How much coarser colours are than light; only JPEG asks.
    [530, short(2, 2)],
    [33550, double(0.1, 0.1, 0)],
    [33922, double(0, 0, 0, 500_000, 5_500_000, 0)],
    // Projected, cells are areas, UTM zone 32 north.
    [34735, short(1, 1, 0, 3, 1024, 0, 1, 1, 1025, 0, 1, 1, 3072, 0, 1, 32632)],
  ]
  const directory = Buffer.alloc(2 + tags.length * 12 + 4)
  directory.writeUInt16LE(tags.length)
  const behind: Buffer[] = []
  let free = at + directory.length
  for (const [index, [tag, { type, width, values }]] of tags.entries()) {
    const place = 2 + index * 12
    directory.writeUInt16LE(tag, place)
    directory.writeUInt16LE(type, place + 2)
    directory.writeUInt32LE(values.length, place + 4)
    const bytes = Buffer.alloc(Math.max(4, values.length * width))
    for (const [n, value] of values.entries())
      if (type === 12) bytes.writeDoubleLE(value, n * width)
      else bytes.writeUIntLE(value, n * width, width)
    if (bytes.length === 4) bytes.copy(directory, place + 8)
    else {
      directory.writeUInt32LE(free, place + 8)
      behind.push(bytes)
      free += bytes.length
    }
  }
  const head = Buffer.from([0x49, 0x49, 42, 0, 0, 0, 0, 0])
  head.writeUInt32LE(at, 4)
  const padded = tiles.map((tile) => Buffer.concat([tile, Buffer.alloc(tile.length % 2)]))
  return Buffer.concat([head, ...padded, directory, ...behind])
}

/** Fields, paths and the grain that every photo has. */
function tile(kind: number): Buffer {
  const cells = Buffer.alloc(side * side * 3)
  let seed = kind + 1
  for (let i = 0; i < side * side; i++) {
    const [x, y] = [i % side, Math.floor(i / side)]
    const field = 90 + 50 * Math.sin((x + kind * 40) / 37) + 40 * Math.cos((y - kind * 25) / 53)
    for (let band = 0; band < 3; band++) {
      seed = (seed * 16807) % 2147483647
      cells[i * 3 + band] = field + band * 12 + (seed % 7)
    }
  }
  return cells
}
