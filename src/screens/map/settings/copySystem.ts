import { findText, words } from '@/language'
import { Toast } from '@/utils/toast'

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
  const answer = await copy().catch((error: unknown) => {
    console.error(`The coordinate system can't be copied: ${error}`)
  })
  if (answer && 'error' in answer) {
    Toast.show(findText(Prompt, answer.error) ?? Prompt.COPY_COORD_SYSTEM_FAIL)
  } else if (answer) {
    Toast.show(Prompt.COPY_COORD_SYSTEM_SUCCESS)
    done?.(answer)
  } else Toast.show(Prompt.COPY_COORD_SYSTEM_FAIL)
}
