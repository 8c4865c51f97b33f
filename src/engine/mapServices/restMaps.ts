import type { Bounds } from '../geometry/types'
import { folderAt } from './address'
import { type Ask, type ServiceMap, unlessRefused } from './ServiceMap'
import { tilesInFolder } from './tilesInFolder'
import { readTms } from './tms'

interface RestMap {
  name: string
  /** Its tiles lie below, as level/column/row.png. */
  path: string
  /** In degrees. */
  bounds?: Bounds
}

/** A service lists its maps; an address that lists none may be that of a single map. */
export async function readRestMaps(server: string, ask: Ask): Promise<ServiceMap[]> {
  const address = folderAt(server)
  const listed = await unlessRefused(ask(`${address}/maps.json`))
  const maps = listed && mapsIn(listed)
  if (maps)
    return maps.map(({ name, path, bounds }) => {
      const folder = new URL(path, `${address}/`).href.replace(/\/+$/, '')
      return { name, source: { ...tilesBelow(folder), ...(bounds && { bounds }) } }
    })
  const name = address.slice(address.lastIndexOf('/') + 1)
  const tile = await unlessRefused(ask(`${address}/0/0/0.png`))
  if (tile?.slice(0, 8).includes('PNG')) return [{ name, source: tilesBelow(address) }]
  // Tiles that a program has made of one town don't begin with the whole world.
  const described = await readTms(address, ask).catch(() => [])
  if (described.length) return described
  return [{ name, source: { ...tilesBelow(address), ...(await tilesInFolder(address, ask)) } }]
}

const tilesBelow = (folder: string) => ({ address: `${folder}/{z}/{x}/{y}.png`, grid: 'mercator' as const })

function mapsIn(text: string): RestMap[] | undefined {
  let found: unknown
  try {
    found = JSON.parse(text)
  } catch {
    return undefined
  }
  const isMap = (each: Partial<RestMap> | null) =>
    typeof each?.name === 'string' &&
    typeof each.path === 'string' &&
    (each.bounds === undefined || ['left', 'bottom', 'right', 'top'].every(isSide(each.bounds)))
  return Array.isArray(found) && found.every(isMap) ? found : undefined
}

const isSide = (bounds: Bounds) => (side: string) => Number.isFinite(bounds[side as keyof Bounds])
