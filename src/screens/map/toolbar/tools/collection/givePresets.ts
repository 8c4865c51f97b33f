import { OCollector } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { isolated } from '@/utils/isolated'
import { showOutcome } from '@/utils/whyFailed'

/** Each object that is collected from now on gets what its kind in the template says. What doesn't fit its field is named. */
export async function givePresets(fields: readonly Record<string, string>[] = []): Promise<void> {
  const presets = fields.flatMap(({ name = '', value = '' }) => (value === '' ? [] : [{ name, value }]))
  const refused = await OCollector.setFieldValues(presets)
  if (refused.length === 0) return
  const { Prompt, Application } = words()
  showOutcome(
    Prompt.ATTRIBUTE_ADD_FAILED,
    `${Application.PRESETS_UNFIT} ${refused.map(isolated).join(Application.COMMA)}`,
  )
}
