import { type FieldUse, OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { layerTitle } from '@/screens/map/layerTitle'
import { nameOfOpenMap } from '@/screens/map/nameOfOpenMap'
import { isolated } from '@/utils/isolated'

/** What would change without a field: layers, each with its map, and scenes by their names. */
export interface UsesOfField {
  layers: readonly string[]
  scenes: readonly string[]
}

export async function usesOf(layerPath: string, field: string): Promise<UsesOfField> {
  const { USED_AS_THEME, USED_AS_LABEL, USED_AS_FILTER } = words().Application
  const names = { theme: USED_AS_THEME, label: USED_AS_LABEL, filter: USED_AS_FILTER }
  const [uses, scenes]: [FieldUse[], string[]] = await Promise.all([
    OMap.getFieldUses(layerPath, field),
    OMap.getScenesOfField(layerPath, field),
  ])
  const open = uses.some(({ map }) => !map) ? await nameOfOpenMap() : ''
  const place = ({ map, layer }: FieldUse) => [map || open, layerTitle(layer)].filter(Boolean).map(isolated)
  // Two layers of a map may be called the same.
  const layers = new Set(uses.map((use) => `${place(use).join(': ')} (${names[use.as]})`))
  return { layers: [...layers], scenes }
}
