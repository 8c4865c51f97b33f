import { orientation } from '@/platform/orientation'
import { platform } from '@/platform/platform'
import { setShow, store } from '@/store'
import { showStatusBar } from './statusBar'

/** Only Apple's devices tell on which side they lie. */
const current = () => (platform.os === 'ios' ? orientation.currentSide() : orientation.current())

export const storeOrientation = () => store.dispatch(setShow({ orientation: current() }))

let stop: (() => void) | undefined

/** Keeps the store and the status bar with the way the device is held, from now on. */
export async function followOrientation(): Promise<void> {
  const follow = () => {
    void showStatusBar()
    return storeOrientation()
  }
  stop?.()
  const endTurns = orientation.onChange(follow)
  // A window on a desk also changes its size without a turn.
  addEventListener('resize', storeOrientation)
  stop = () => {
    endTurns()
    removeEventListener('resize', storeOrientation)
  }
  await follow()
}
