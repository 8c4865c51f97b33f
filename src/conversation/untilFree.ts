import { isTransferring, store } from '@/store'
import { isCutOff } from '@/utils/isCutOff'
import { NavigationService } from '@/utils/navigation/NavigationService'

/**
 * Whoever is back at the main tabs is in the middle of nothing: maps, scenes, the camera, analyses and forms lie above them.
 * A recording that the end of a page has cut off goes on first.
 */
async function isFree(): Promise<boolean> {
  const isAtWork = !NavigationService.isAtMainTabs() || isTransferring(store.getState())
  return !isAtWork && !(await isCutOff().catch(() => false))
}

/** Another page shows, or something has come or gone. */
const nextNews = () =>
  new Promise<void>((resolve) => {
    const before = store.getState()
    const end = store.subscribe(() => {
      const { nav, externalData, online } = store.getState()
      if (nav === before.nav && externalData === before.externalData && online === before.online) return
      end()
      resolve()
    })
  })

/** Fulfilled when nobody is in the middle of anything on this device; `onWait` runs if that isn't so at once. */
export async function untilFree(onWait: () => void): Promise<void> {
  let news = nextNews()
  if (await isFree()) return
  onWait()
  do {
    await news
    news = nextNews()
  } while (!(await isFree()))
}
