import { isTransferring, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { isCutOff } from '@/utils/isCutOff'
import type { RouteName } from '@/utils/navigation/pages'

/** Whoever looks at these has nothing to lose: what was typed into a chat stays there. */
const calm: readonly RouteName[] = [
  'Tabs',
  'CoworkTabs',
  'ManageFriend',
  'ManageGroup',
  'Personal',
  'ToggleAccount',
]

/** Maps, scenes, the camera, analyses and forms lie above the main tabs. What the end of a page has cut off goes on first. */
async function isFree(): Promise<boolean> {
  const { routes = [] } = store.getState().nav
  const isAtWork =
    GLOBAL.coworkMode || !routes.every(({ routeName }) => calm.some((name) => name === routeName))
  return !isAtWork && !isTransferring(store.getState()) && !(await isCutOff().catch(() => false))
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
