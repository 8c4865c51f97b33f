import { words } from '@/language'
import { tellFailure } from '@/utils/whyFailed'

/** Does what changes a setting. When that fails the user hears of it, and the answer is undefined. */
export async function attempt<Answer>(work: () => Answer | Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await work()
  } catch (error) {
    tellFailure(words().Prompt.SETTING_FAILED, error)
  }
}
