import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { tellFailure } from '@/utils/whyFailed'

/**
 * One step back or forth: of a drawing, else of an edit, else of the map. False when there is none; whoever wants to change
 * data that are locked or have gone hears that it failed.
 */
export async function takeStep(way: 'undo' | 'redo'): Promise<boolean | undefined> {
  try {
    return await OMap[way]()
  } catch (error) {
    const { UNDO_FAILED, REDO_FAILED } = words().Prompt
    tellFailure(way === 'undo' ? UNDO_FAILED : REDO_FAILED, error)
  }
}
