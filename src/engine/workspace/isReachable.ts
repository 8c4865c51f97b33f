import { http } from '@/platform/http'
import { tileSource } from '../document/tileSources'
import type { DatasourceLink } from '../document/types'
import type { ServiceMap } from '../mapServices/ServiceMap'
import { hasKeptTiles } from '../view/keptTiles'

/**
 * Whether tiles of an online map can be had right now, if only those that were seen before. Tile servers seldom let a page read their answers, so any
 * answer counts.
 */
export async function isReachable(link: DatasourceLink, map: ServiceMap): Promise<boolean> {
  const source = tileSource(link, map.name, map.source)
  if (!source) return false
  const address = source.address
    .replace('{z}', source.levels?.[0]?.name ?? '1')
    .replace(/\{-?[xy]\}/g, '0')
    .replace('{bbox}', '0,0,20037508,20037508')
  try {
    await fetch(await http.way(address), {
      mode: 'no-cors',
      cache: 'no-store',
      signal: AbortSignal.timeout(8000),
    })
    return true
  } catch {
    return hasKeptTiles(source.address)
  }
}
