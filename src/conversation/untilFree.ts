import { store } from '@/store'
import { isCutOff } from '@/utils/isCutOff'
import { NavigationService } from '@/utils/navigation/NavigationService'

/**
 * Whoever is back at the main tabs is in the middle of nothing: maps, scenes, the camera, analyses and forms lie above them.
 * A recording that the end of a page has cut off goes on first.
 */
async function isFree(): Promise<boolean> {
  return NavigationService.isAtMainTabs() && !(await isCutOff().catch(() => false))
}

const nextPage = () =>
  new Promise<void>((resolve) => {
    const { nav } = store.getState()
    const end = store.subscribe(() => {
      if (store.getState().nav === nav) return
      end()
      resolve()
    })
  })

/** Fulfilled when nobody is in the middle of anything on this device; `onWait` runs if that isn't so at once. */
export async function untilFree(onWait: () => void): Promise<void> {
  let turn = nextPage()
  if (await isFree()) return
  onWait()
  do {
    await turn
    turn = nextPage()
  } while (!(await isFree()))
}
