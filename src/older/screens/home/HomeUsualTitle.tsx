/*
 * Draws a heading with a button; pressing it shows a short message and leaves the screen as it is.
 */
import { UsualTitle } from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'

/** Above the maps that were used last. */
export function HomeUsualTitle() {
  const { RECENTLY_USED, MORE, TO_BE_FINISHED } = words().Workspace_Tools
  return (
    <UsualTitle title={RECENTLY_USED} isRightBtn btnText={MORE} btnClick={() => Toast.show(TO_BE_FINISHED)} />
  )
}
