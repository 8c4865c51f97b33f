/*
 * Tries all presets in one call, and only when that fails goes through them singly to learn which
 * names to report.
 */
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'

/** Gives the object stored last what its kind in the template says. What doesn't fit its field is named. */
export async function writePresets(
  layerPath: string,
  fields: readonly Record<string, string>[],
): Promise<void> {
  const presets = fields.flatMap(({ name = '', value = '' }) => (value === '' ? [] : [{ name, value }]))
  if (presets.length === 0 || (await isWritten(layerPath, presets))) return
  const refused = []
  // Presets that fit are still written here, although the joint call failed.
  for (const preset of presets) if (!(await isWritten(layerPath, [preset]))) refused.push(preset.name)
  if (refused.length > 0)
    Toast.show(`${words().Prompt.ATTRIBUTE_ADD_FAILED}: ${refused.map(isolated).join(', ')}`)
}

/**
 * A rejected call counts as not written, so one bad preset doesn't keep the loop from trying the
 * rest.
 */
const isWritten = (layerPath: string, presets: { name: string; value: string }[]) =>
  OMap.setLayerFieldInfo(layerPath, presets).catch((error: unknown) => {
    console.warn(`Presets can't be written: ${error}`)
    return false
  })
