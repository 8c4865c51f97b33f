import type { Bounds } from '../geometry/types'
import type { Ask, ServiceMap } from './ServiceMap'

interface RestMap {
  name: string
  /** Its tiles lie below, as level/column/row.png. */
  path: string
  /** In degrees. */
  bounds?: Bounds
}

/** A service lists its maps; an address that lists none may be that of a single map. */
export async function readRestMaps(server: string, ask: Ask): Promise<ServiceMap[]> {
  const address = server.replace(/[?#].*$/s, '').replace(/\/+$/, '')
  const listed = await ask(`${address}/maps.json`).then(mapsIn, (error: Error) => {
    if (error.name === 'HttpError') throw error
    return undefined
  })
  if (listed)
    return listed.map(({ name, path, bounds }) => {
      const folder = new URL(path, `${address}/`).href.replace(/\/+$/, '')
      return { name, source: { ...tilesBelow(folder), ...(bounds && { bounds }) } }
    })
  const tile = await ask(`${address}/0/0/0.png`)
  if (!tile.slice(0, 8).includes('PNG')) throw new Error('There is no map here')
  return [{ name: address.slice(address.lastIndexOf('/') + 1), source: tilesBelow(address) }]
}

const tilesBelow = (folder: string) => ({ address: `${folder}/{z}/{x}/{y}.png`, grid: 'mercator' as const })

function mapsIn(text: string): RestMap[] {
  const found: unknown = JSON.parse(text)
  const isMap = (each: Partial<RestMap> | null) =>
    typeof each?.name === 'string' &&
    typeof each.path === 'string' &&
    (each.bounds === undefined || ['left', 'bottom', 'right', 'top'].every(isSide(each.bounds)))
  if (!Array.isArray(found) || !found.every(isMap)) throw new Error('This is no list of maps')
  return found
}

const isSide = (bounds: Bounds) => (side: string) => Number.isFinite(bounds[side as keyof Bounds])
