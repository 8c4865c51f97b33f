import type { TileSource } from '../document/tileSources'

const mercator = /(^|\D)(3857|900913|3785|102100|102113|41001)$/
const degrees = /(^|\D)4326$|CRS:?84$/i

export const gridOf = (system: string): TileSource['grid'] | undefined =>
  mercator.test(system) ? 'mercator' : degrees.test(system) ? 'degrees' : undefined

/** Out of the systems that a map can be drawn in: the one of our tiles, and how the server calls it. */
export function drawnIn(
  systems: readonly string[],
): { grid: TileSource['grid']; system: string } | undefined {
  for (const kind of [mercator, degrees]) {
    const system = systems.find((each) => kind.test(each))
    if (system) return { grid: gridOf(system)!, system: kind === degrees ? 'EPSG:4326' : system }
  }
  return undefined
}
