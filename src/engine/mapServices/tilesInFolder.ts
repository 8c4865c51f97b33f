import type { TileSource } from '../document/tileSources'
import { transformer, webMercator, wgs84 } from '../geometry/crs'
import { Refusal } from '../online/contentServer'
import type { Ask } from './ServiceMap'

const edge = 20037508.342789244
/** More columns are asked for one by one only to learn what a map covers. */
const mostColumns = 30

/** What the lists of a folder tell of the tiles below it. Rejects where there are none. */
export async function tilesInFolder(
  folder: string,
  ask: Ask,
): Promise<Pick<TileSource, 'deepest' | 'bounds'>> {
  const below = async (path = '') => numbersIn(await ask(`${folder}/${path}`), `${folder}/${path}`)
  const levels = await below().catch((error: unknown) => {
    // It is there, but the server lists no folders.
    if (error instanceof Refusal && error.status === 403) return undefined
    throw error
  })
  if (!levels) return {}
  if (!levels.length) throw new Error('There is no map here')
  const [level, deepest] = [Math.min(...levels), Math.max(...levels)]
  const columns = await below(`${level}/`)
  if (!columns.length || columns.length > mostColumns) return { deepest }
  const rows = (await Promise.all(columns.map((column) => below(`${level}/${column}/`)))).flat()
  if (!rows.length) return { deepest }
  const toDegrees = transformer(webMercator, wgs84)!
  const corner = (column: number, row: number) => {
    const side = (2 * edge) / 2 ** level
    return toDegrees([column * side - edge, edge - row * side])
  }
  const [left, top] = corner(Math.min(...columns), Math.min(...rows))
  const [right, bottom] = corner(Math.max(...columns) + 1, Math.max(...rows) + 1)
  return { deepest, bounds: { left: left!, bottom: bottom!, right: right!, top: top! } }
}

/** Folders and pictures with numbers for names that a server links in the list of a folder. */
const numbersIn = (list: string, folder: string): number[] =>
  [...list.matchAll(/href=["']?([^"'\s>]+)/gi)]
    .map(([, link]) => new URL(link!, folder).href)
    .filter((address) => address.startsWith(folder))
    .map((address) => /^(\d{1,8})(\/|\.png)$/.exec(address.slice(folder.length))?.[1])
    .flatMap((name) => name ?? [])
    .map(Number)
