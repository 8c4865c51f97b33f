import { orientation } from '@/platform/orientation'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'

const records = browserKeyValueStore('state')
const key = 'StatusBarVisible'

/** Whether the user wants the device's status bar hidden. The record's name says the opposite of what it holds. */
export const isStatusBarHidden = async () => (await records.get(key)) === 'true'

export async function hideStatusBar(isHidden: boolean): Promise<void> {
  await records.set(key, String(isHidden))
  await showStatusBar()
}

const isInstalled = () => matchMedia('(display-mode: standalone), (display-mode: fullscreen)').matches

/**
 * Shows or hides the status bar as the user has set it; an application that is installed also hides it whenever the
 * device is held across, where height is short. Browsers give the whole screen only right after a touch, so it may wait
 * for the next one.
 */
export async function showStatusBar(): Promise<void> {
  const isLow = isInstalled() && orientation.current() === 'LANDSCAPE'
  const isHidden = isLow || (await isStatusBarHidden().catch(() => false))
  removeEventListener('pointerup', fillScreen)
  if (!isHidden) {
    if (document.fullscreenElement) await document.exitFullscreen().catch(() => {})
    return
  }
  if (navigator.userActivation?.isActive) await fillScreen()
  else addEventListener('pointerup', fillScreen, { once: true })
}

async function fillScreen(): Promise<void> {
  await document.documentElement.requestFullscreen?.({ navigationUI: 'hide' }).catch(() => {})
}
