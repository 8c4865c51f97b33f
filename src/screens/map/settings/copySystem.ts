import { findText, words } from '@/language'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'

export interface CopiedSystem {
  prjCoordSysName: string
}

/** What copying a coordinate system to the map answers: false or nothing when it failed. */
type Answer = CopiedSystem | { error: string } | false | undefined

/** Copies a coordinate system to the map, says how it went, and hands it on when it is there. */
export async function copySystem(
  copy: () => Promise<Answer>,
  done?: (system: CopiedSystem) => void,
): Promise<void> {
  const { Prompt } = words()
  try {
    const answer = await copy()
    if (!answer) return Toast.show(Prompt.COPY_COORD_SYSTEM_FAIL)
    if ('error' in answer) return Toast.show(findText(Prompt, answer.error) ?? Prompt.COPY_COORD_SYSTEM_FAIL)
    Toast.show(Prompt.COPY_COORD_SYSTEM_SUCCESS)
    done?.(answer)
  } catch (error) {
    tellFailure(Prompt.COPY_COORD_SYSTEM_FAIL, error)
  }
}
