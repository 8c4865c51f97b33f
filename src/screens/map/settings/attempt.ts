import { words } from '@/language'
import { Toast } from '@/utils/toast'

/** Does what changes a setting. When that fails the user hears of it, and the answer is undefined. */
export async function attempt<Answer>(work: () => Answer | Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await work()
  } catch (error) {
    console.error(`A setting can't be changed: ${error}`)
    Toast.show(words().Prompt.SETTING_FAILED)
  }
}
