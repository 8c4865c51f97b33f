import { fieldsIn } from '../data/condition'
import { allLayers } from '../document/layerTree'
import type { MapDocument } from '../document/types'
import type { DeviceSession } from '../session'
import { fieldsOf } from '../theme/themeKinds'

/** What themes and conditions of a map ask of open data that lack it: "DEPTH (Wells)". */
export async function missingFields(session: DeviceSession, { layers }: MapDocument): Promise<string[]> {
  const missing = new Set<string>()
  for (const { layer } of allLayers(layers)) {
    const path = layer.kind === 'vector' && session.path(layer.alias)
    if (!path) continue
    const { dataset, theme, filter, caption, name } = layer
    const asked = [...fieldsOf(theme), ...fieldsIn(filter)]
    if (asked.length === 0) continue
    const fields = await session.data.fields({ path, dataset }).catch(() => null)
    const present = fields?.map((field) => field.name.toLowerCase())
    for (const field of asked)
      if (present?.includes(field.toLowerCase()) === false)
        missing.add(`${field} (${caption === name ? dataset : caption})`)
  }
  return [...missing]
}
