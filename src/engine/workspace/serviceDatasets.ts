/*
 * Lists the maps of an online source. Datasets that are known already come back at once; otherwise
 * a WMS or WMTS is asked for its capabilities, and the layer names are gathered from the parsed
 * answer. Another kind of source, a failed answer or one without names ends in an error.
 */
import { XMLParser } from 'fast-xml-parser'
import { type Http, http as network } from '@/platform/http'
import { EngineType } from '../codes/EngineType'
import { knownTileDatasets, withKeys } from '../document/tileSources'
import type { DatasourceLink } from '../document/types'

/** Names of the maps that an online source offers, in the order of their indexes. */
export async function serviceDatasets(link: DatasourceLink, http: Http = network): Promise<string[]> {
  const known = knownTileDatasets(link)
  if (known) return known
  const { server, engineType, driver } = link
  if (engineType !== EngineType.OGC || (driver !== 'WMS' && driver !== 'WMTS'))
    throw new Error(`Maps of this kind of service can't be shown (${driver ?? engineType})`)
  const query = { service: driver, request: 'GetCapabilities', version: driver === 'WMS' ? '1.3.0' : '1.0.0' }
  const answer = await http.send(withKeys(server), { query, timeLimit: 15_000 })
  if (!answer.ok) throw new Error(`The service answers ${answer.status}`)
  const names = layerNames(parser.parse(await answer.text()))
  if (!names.length) throw new Error('The service offers no maps')
  return names
}

/**
 * Without prefixes, `ows:Identifier` is found as `Identifier`. Values stay text: a layer named 12
 * would otherwise become a number and be left out.
 */
const parser = new XMLParser({ removeNSPrefix: true, parseTagValue: false, processEntities: false })

/** Every layer with a name of its own, at any depth. */
function layerNames(value: unknown, isLayer = false): string[] {
  // A repeated tag comes as an array; its items are layers if the tag was `Layer`.
  if (Array.isArray(value)) return value.flatMap((each) => layerNames(each, isLayer))
  if (typeof value !== 'object' || value === null) return []
  const record = value as Record<string, unknown>
  // WMS writes Name, WMTS Identifier. Other elements, such as styles, have them too, so they count
  // only directly in a layer.
  const name = isLayer ? (record.Name ?? record.Identifier) : undefined
  const inner = Object.entries(record).flatMap(([key, each]) => layerNames(each, key === 'Layer'))
  return typeof name === 'string' ? [name, ...inner] : inner
}
