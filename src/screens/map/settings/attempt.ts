import { words } from '@/language'
import { showOutcome, whyFailed } from '@/utils/whyFailed'

/** Does what changes a setting. When that fails the user hears of it, and the answer is undefined. */
export async function attempt<Answer>(work: () => Answer | Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await work()
  } catch (error) {
    console.error(`A setting can't be changed: ${error}`)
    showOutcome(words().Prompt.SETTING_FAILED, whyFailed(error))
  }
}
