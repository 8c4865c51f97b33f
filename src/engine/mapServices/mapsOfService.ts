import { type Http, http as network } from '@/platform/http'
import { EngineType } from '../codes/EngineType'
import { knownTileDatasets, withKeys, withoutKeys } from '../document/tileSources'
import type { DatasourceLink } from '../document/types'
import { Refusal } from '../online/contentServer'
import { question } from './address'
import { readRestMaps } from './restMaps'
import type { Ask, ServiceMap } from './ServiceMap'
import { readTms } from './tms'
import { readWcs } from './wcs'
import { readWfs } from './wfs'
import { readWms } from './wms'
import { readWmts } from './wmts'
import { type Element, xmlDocument } from './xmlDocument'

type Read = (server: string, ask: Ask) => Promise<ServiceMap[]>

/** A service that tells what it has when it is asked for that. */
const told =
  (
    service: string,
    version: string,
    read: (capabilities: Element, server: string, ask: Ask) => ServiceMap[] | Promise<ServiceMap[]>,
  ): Read =>
  async (server, ask) => {
    const capabilities = await ask(question(server, { service, request: 'GetCapabilities', version }))
    return read(xmlDocument(capabilities), server, ask)
  }

const kinds: Readonly<Record<string, Read>> = {
  WMS: told('WMS', '1.3.0', readWms),
  WMTS: told('WMTS', '1.0.0', readWmts),
  WFS: told('WFS', '1.1.0', readWfs),
  WCS: told('WCS', '1.0.0', readWcs),
  TMS: readTms,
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
    if (!answer.ok) throw new Refusal(answer.status, 'The service refuses')
    return answer.text()
  }
  const read = engineType === EngineType.OGC ? kinds[driver] : isRest ? readRestMaps : undefined
  if (!read) throw new Error(`There is no such kind of service (${engineType})`)
  const found = await read(server, ask)
  if (!found.length) throw Object.assign(new Error('No map of the service can be shown'), { code: 'nothing' })
  const maps = found.map(({ name, source }) => ({
    name,
    source: source && { ...source, address: withoutKeys(source.address) },
  }))
  await keep(link, maps)
  return maps
}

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
