import { getLayerIconByType, getLayerWhiteIconByType } from '@/assets'
import { DatasetType } from '@/bridge/EngineBridge'
import { isDark } from '@/components/look'

const codes: Record<string, number> = Object.fromEntries(
  Object.entries(DatasetType).map(([name, code]) => [name.toUpperCase(), code]),
)

/** The picture of a kind of dataset, which comes as the engine's code or as its name in any letters. */
export function datasetIcon(type: string | number) {
  const code = typeof type === 'number' ? type : (codes[type.toUpperCase()] ?? -1)
  return isDark ? getLayerWhiteIconByType(code) : getLayerIconByType(code)
}
