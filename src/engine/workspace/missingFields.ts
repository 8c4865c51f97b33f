/*
 * Compares the fields that themes and filters of a map's vector layers use with those their
 * datasets have, and answers readable texts for what is absent. The layers are looked into at the
 * same time, and two that miss the same field under the same label give one text.
 */
import { fieldsIn } from '../data/condition'
import { allLayers } from '../document/layerTree'
import type { MapDocument, MapLayer } from '../document/types'
import type { DeviceSession } from '../session'
import { fieldsOf } from '../theme/themeKinds'

/** What themes and conditions of a map ask of open data that lack it: "DEPTH (Wells)". */
export async function missingFields(session: DeviceSession, { layers }: MapDocument): Promise<string[]> {
  const missing = await Promise.all(allLayers(layers).map(({ layer }) => missingIn(session, layer)))
  return [...new Set(missing.flat())]
}

async function missingIn(session: DeviceSession, layer: MapLayer): Promise<string[]> {
  const path = layer.kind === 'vector' && session.path(layer.alias)
  if (!path) return []
  const { dataset, theme, filter, caption, name } = layer
  const asked = [...fieldsOf(theme), ...fieldsIn(filter)]
  if (asked.length === 0) return []
  const fields = await session.data.fields({ path, dataset }).catch(() => null)
  // A dataset that can't be read says nothing about its fields, so none is reported.
  if (!fields) return []
  const present = fields.map((field) => field.name.toLowerCase())
  return asked
    .filter((field) => !present.includes(field.toLowerCase()))
    .map((field) => `${field} (${caption === name ? dataset : caption})`)
}
