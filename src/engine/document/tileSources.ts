import { EngineType } from '../codes/EngineType'
import type { Bounds } from '../geometry/types'
import type { DatasourceLink } from './types'

export interface TileAddress {
  /** Holds {z}, {x} and {y}. */
  address: string
  /** The last level that the server has. Closer in, its tiles are enlarged. */
  deepest?: number
  /** Whom the map has to name while it shows these tiles, as their provider asks. */
  credit?: string
}

/** One map of an online source. */
export interface OnlineMap {
  link: DatasourceLink
  dataset: string
  source?: TileSource
}

/** Addresses and keys of tile services, as the application's settings give them. */
export interface TileSettings {
  /** By engine code and dataset ("223/satellite"). */
  addresses: Readonly<Record<string, TileAddress>>
  /** By dataset: the open map that is opened, under its own name, where nobody has named the source; null for none. */
  standIns: Readonly<Record<string, OnlineMap | null>>
  /** What the globe of a scene can wear, by kind. */
  scenePictures: Readonly<Partial<Record<number, OnlineMap>>>
  /** Query parameters that a host wants with every call, by host name. They are added only when a tile is fetched. */
  keys: Readonly<Record<string, Readonly<Record<string, string>>>>
}

export interface TileSource extends TileAddress {
  /** Services that draw any rectangle have {bbox} in place of {z}, {x} and {y}. */
  address: string
  /** Mercator squares, or degrees with two tiles side by side on level 1. */
  grid: 'mercator' | 'degrees'
  /** Where they aren't the usual ones: from the coarsest on. Rows counted from the south, {-y}, begin at `top`. */
  levels?: readonly TileLevel[]
  /** What the map covers, in degrees. */
  bounds?: Bounds
  /** In place of pictures come objects, as GeoJSON in the units of the grid. */
  isObjects?: boolean
}

/** In units of the grid. */
export interface TileLevel {
  /** Stands for {z}. */
  name: string
  /** Width of a pixel. */
  pixel: number
  /** Where the first tile begins. */
  left: number
  top: number
  /** Pixels of a tile's side. */
  side: number
}

let settings: TileSettings = {
  addresses: {},
  standIns: {},
  scenePictures: {},
  keys: {},
}

export function setTileSettings(changes: Partial<TileSettings>): void {
  settings = { ...settings, ...changes }
}

/** The maps that a provider offers, by the index that callers name them with. */
const offered: Record<number, string[]> = {
  [EngineType.GoogleMaps]: ['roadmap', 'satellite', 'terrain', 'hybrid'],
  [EngineType.OpenStreetMaps]: ['Standard', 'CycleMap', 'TransportMap'],
  [EngineType.OrvaneCloud]: ['quanguo'],
  [EngineType.BaiDu]: ['TrafficMap'],
  [EngineType.BingMaps]: ['roadmap_cn'],
}

/** Datasets of a source whose address or kind already tells them; undefined when the service must be asked. */
export function knownTileDatasets({ engineType, server, alias }: DatasourceLink): string[] | undefined {
  if (/\{x\}/.test(server)) return [alias]
  const path = server.replace(/[?#].*$/, '').replace(/\/+$/, '')
  const national = /\/([a-z]+)_[cw]\/wmts$/i.exec(path)?.[1]
  if (national) return [national]
  if (engineType === EngineType.Rest) return [path.slice(path.lastIndexOf('/') + 1)]
  return offered[engineType]
}

/** Where a layer's tiles come from; null when nobody has named its source. `told` is what the service itself has said. */
export function tileSource(link: DatasourceLink, dataset: string, told?: TileSource): TileSource | null {
  if (told) return { ...told, address: withKeys(told.address) }
  const own = settings.addresses[`${link.engineType}/${dataset}`]
  const source = own ? { ...own, grid: 'mercator' as const } : serviceTiles(link, dataset)
  return source && { ...source, address: withKeys(source.address) }
}

/** Whether an online source can show one of its maps, as far as that is known without asking it. */
export function isNamed(link: DatasourceLink, index: number): boolean {
  const dataset = knownTileDatasets(link)?.[index]
  return dataset === undefined || tileSource(link, dataset) !== null
}

/** What is opened when somebody wants this map: itself, or an open one in its place, or nothing. */
export function openable(wanted: OnlineMap): OnlineMap | null {
  const standIn = settings.standIns[wanted.dataset]
  const isNamed = tileSource(wanted.link, wanted.dataset, wanted.source) !== null
  return standIn === undefined || isNamed ? wanted : standIn
}

/** Where the online pictures of a scene's globe come from; null when nobody has named this kind. */
export function sceneTiles(kind: number): TileSource | null {
  const wanted = settings.scenePictures[kind]
  const map = wanted && openable(wanted)
  return map ? tileSource(map.link, map.dataset) : null
}

/** The tiles at an address that says all of them; null where the service has more to tell. */
export function tilesAt(server: string): TileSource | null {
  if (!/\{x\}|\/[a-z]+_[cw]\/wmts/i.test(server)) return null
  const link = { alias: '', server, engineType: EngineType.OGC, driver: 'WMTS' }
  return tileSource(link, knownTileDatasets(link)?.[0] ?? '')
}

function serviceTiles({ engineType, driver, server }: DatasourceLink, dataset: string): TileSource | null {
  if (!/^https?:/i.test(server)) return null
  const layer = encodeURIComponent(dataset)
  if (/\{x\}/.test(server)) return { address: server, grid: 'mercator' }
  if (engineType === EngineType.Rest)
    return { address: `${server.replace(/\/+$/, '')}/{z}/{x}/{y}.png`, grid: 'mercator' }
  if (engineType !== EngineType.OGC) return null
  if (driver === 'TMS') return { address: `${server.replace(/\/+$/, '')}/{z}/{x}/{-y}.png`, grid: 'mercator' }
  const ask = (query: string) => `${server}${server.includes('?') ? '&' : '?'}${query}`
  if (driver === 'WMS')
    return {
      address: ask(
        `service=WMS&version=1.1.1&request=GetMap&layers=${layer}&styles=&format=image/png&transparent=true&srs=EPSG:3857&width=256&height=256&bbox={bbox}`,
      ),
      grid: 'mercator',
    }
  if (driver !== 'WMTS') return null
  const set = /_c\/wmts/i.test(server) ? 'c' : 'w'
  return {
    address: ask(
      `service=WMTS&version=1.0.0&request=GetTile&layer=${layer}&style=default&format=tiles&tilematrixset=${set}&tilematrix={z}&tilerow={y}&tilecol={x}`,
    ),
    grid: set === 'c' ? 'degrees' : 'mercator',
  }
}

const secret = /^(tk|ak|key|apikey|api_key|appkey|token|access_token|sig|signature|password)$/i

/**
 * The address as it may be kept in maps. Its keys go to the settings of this run, for as long as the application
 * is open.
 */
export function withoutKeys(address: string): string {
  const { open, keys } = partedKeys(address)
  if (Object.keys(keys).length) {
    const host = new URL(address).host
    setTileSettings({ keys: { ...settings.keys, [host]: { ...settings.keys[host], ...keys } } })
  }
  return open
}

/** An address as everybody may see it, and the access keys that it held. */
export function partedKeys(address: string): { open: string; keys: Record<string, string> } {
  const [start, query] = address.split(/\?(.*)/s)
  if (query === undefined || !/^https?:/i.test(address)) return { open: address, keys: {} }
  const pairs = query.split('&').map((pair) => pair.split(/=(.*)/s))
  const found = pairs.filter(([name, value]) => secret.test(name) && value)
  const open = pairs.filter(([name]) => !secret.test(name)).map((pair) => pair.slice(0, 2).join('='))
  return {
    open: open.length ? `${start}?${open.join('&')}` : start,
    keys: Object.fromEntries(found.map(([name, value]) => [name, decodeURIComponent(value)])),
  }
}

/** Placeholders stay as they are, so the address is never taken apart and put together again. */
export function withKeys(address: string): string {
  const host = /^https?:\/\/([^/?#]+)/i.exec(address)?.[1] ?? ''
  const keys = Object.entries(settings.keys[host] ?? {})
  const query = keys.map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`)
  return query.length ? `${address}${address.includes('?') ? '&' : '?'}${query.join('&')}` : address
}
