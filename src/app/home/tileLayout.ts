import { ChunkType } from '@/constants/ChunkType'

interface Tile {
  key: string
}

const isWide = ({ key }: Tile) => key === ChunkType.MAP_AR

/** Rows for a device held upright: the wide tile has one to itself, the others come in twos. */
export function rowsOfTiles<T extends Tile>(tiles: readonly T[]): T[][] {
  const rows: T[][] = []
  let alone: T | undefined
  for (const tile of tiles) {
    if (isWide(tile)) rows.push([tile])
    else if (alone) {
      rows.push([alone, tile])
      alone = undefined
    } else alone = tile
  }
  return alone ? [...rows, [alone]] : rows
}

/**
 * Columns for a device held across, each of two entries above each other. The two tiles after the wide one share an
 * entry, as wide as that.
 */
export function columnsOfTiles<T extends Tile>(tiles: readonly T[]): T[][][] {
  const entries: T[][] = []
  for (let place = 0; place < tiles.length; place++) {
    entries.push([tiles[place]!])
    if (!isWide(tiles[place]!)) continue
    const beside = tiles.slice(place + 1, place + 3)
    if (beside.length > 0) entries.push(beside)
    place += 2
  }
  return entries.flatMap((entry, place) => (place % 2 === 0 ? [[entry, entries[place + 1] ?? []]] : []))
}
