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

const pages = () => (store.getState().nav.routes ?? []).map(({ routeName }) => routeName as RouteName)

/** Maps, scenes, the camera, analyses and forms lie above the main tabs. */
const isAtWork = () =>
  GLOBAL.coworkMode || !pages().every((page) => calm.includes(page)) || isTransferring(store.getState())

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

/**
 * Fulfilled when nobody is in the middle of anything on this device; `onWait` runs if that isn't so at once. What the end of
 * a page has cut off goes on first: the next map asks about it, and what is left there once more waits for its account.
 */
export async function untilFree(onWait: () => void): Promise<void> {
  let wasAsked = false
  const isFree = async () => {
    wasAsked ||= pages().includes('MapStack')
    if (isAtWork() || wasAsked) return !isAtWork()
    const isLeft = await isCutOff().catch(() => false)
    // Somebody may have begun something meanwhile.
    return !isLeft && !isAtWork()
  }
  let news = nextNews()
  if (await isFree()) return
  onWait()
  do {
    await news
    news = nextNews()
  } while (!(await isFree()))
}
