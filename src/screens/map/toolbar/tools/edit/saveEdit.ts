import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { Toast } from '@/utils/toast'

/** Writes what was drawn and changed. What can't be written stays on the map, to be tried again. */
export async function saveEdit(prepare?: () => Promise<unknown>): Promise<boolean> {
  try {
    await prepare?.()
    await OMap.submit()
    return true
  } catch (error) {
    console.error(`The edit can't be written: ${error}`)
    Toast.show(words().Prompt.SAVE_FAILED)
    return false
  }
}
