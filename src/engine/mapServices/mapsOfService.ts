import { type Http, http as network } from '@/platform/http'
import { EngineType } from '../codes/EngineType'
import { knownTileDatasets, withKeys, withoutKeys } from '../document/tileSources'
import type { DatasourceLink } from '../document/types'
import { question } from './address'
import { readRestMaps } from './restMaps'
import type { Ask, ServiceMap } from './ServiceMap'
import { readTms } from './tms'
import { readWcs } from './wcs'
import { readWfs } from './wfs'
import { readWms } from './wms'
import { readWmts } from './wmts'
import { type Element, xmlDocument } from './xmlDocument'

type Read = (described: Element, server: string, ask: Ask) => ServiceMap[] | Promise<ServiceMap[]>

/** How each kind of service is asked what it has, and who reads its answer. */
const kinds: Readonly<Record<string, { version?: string; read: Read }>> = {
  WMS: { version: '1.3.0', read: readWms },
  WMTS: { version: '1.0.0', read: readWmts },
  WFS: { version: '1.1.0', read: readWfs },
  WCS: { version: '1.0.0', read: readWcs },
  TMS: { read: readTms },
}

/**
 * The maps that an online source offers and that can be shown here, in the order of their indexes. A service that was
 * asked before isn't asked again: its indexes keep their meaning, and its maps open without a network.
 */
export async function mapsOfService(link: DatasourceLink, http: Http = network): Promise<ServiceMap[]> {
  return (await keptMaps(link)) ?? askService(link, http)
}

/** The same as the service says it now. Rejects when it can't be reached or has nothing to show. */
export async function askService(link: DatasourceLink, http: Http = network): Promise<ServiceMap[]> {
  const { server, engineType, driver = '' } = link
  const isRest = engineType === EngineType.Rest && !server.includes('{x}')
  const known = isRest ? undefined : knownTileDatasets(link)
  if (known) return known.map((name) => ({ name }))
  const ask: Ask = async (address) => {
    const answer = await http.send(withKeys(address), { timeLimit: 15_000 })
    if (!answer.ok) throw new Error(`The service answers ${answer.status}`)
    return answer.text()
  }
  const kind = engineType === EngineType.OGC ? kinds[driver] : undefined
  if (!kind && !isRest) throw new Error(`There is no such kind of service (${engineType})`)
  const found = kind
    ? await kind.read(xmlDocument(await ask(described(server, driver, kind.version))), server, ask)
    : await readRestMaps(server, ask)
  if (!found.length) throw Object.assign(new Error('No map of the service can be shown'), { code: 'nothing' })
  const maps = found.map(({ name, source }) => ({
    name,
    source: source && { ...source, address: withoutKeys(source.address) },
  }))
  await keep(link, maps)
  return maps
}

const described = (server: string, service: string, version?: string) =>
  version ? question(server, { service, request: 'GetCapabilities', version }) : server

const cache = 'services'
/** Two sources of the same server may have been asked at different times. */
const keyOf = ({ alias, server, engineType, driver = '' }: DatasourceLink) =>
  `https://kept.invalid/?${new URLSearchParams({ alias, server, engineType: String(engineType), driver })}`

const open = () => globalThis.caches?.open(cache).catch(() => undefined)

async function keptMaps(link: DatasourceLink): Promise<ServiceMap[] | undefined> {
  return (await (await open())?.match(keyOf(link)))?.json()
}

async function keep(link: DatasourceLink, maps: ServiceMap[]): Promise<void> {
  const kept = await open()
  await kept
    ?.put(keyOf(link), Response.json(maps))
    .catch((error) => console.warn(`The list of ${link.server} can't be kept: ${error}`))
}
