import { isHeld, settledSize } from './windowSize'

/** LEFT and RIGHT say where the top of the device points. */
export type OrientationName = 'PORTRAIT' | 'LANDSCAPE' | 'LANDSCAPE-LEFT' | 'LANDSCAPE-RIGHT'

export interface Orientation {
  /** Of the window: beside another application it is upright on a tablet that lies across. */
  current(): 'PORTRAIT' | 'LANDSCAPE'
  /** Tells left from right, where the device does. */
  currentSide(): OrientationName
  /** Called after every turn; read what you need. The answer ends it. */
  onChange(listener: () => void): () => void
  /** False when the device won't: most browsers lock only an installed application or a page in full screen. */
  lock(orientation: OrientationName): Promise<boolean>
  unlock(): void
}

const screenLocks = {
  PORTRAIT: 'portrait',
  LANDSCAPE: 'landscape',
  'LANDSCAPE-LEFT': 'landscape-primary',
  'LANDSCAPE-RIGHT': 'landscape-secondary',
} as const

// Some builds of WebKit don't know how the screen is turned.
const isHeldUpright = () => isHeld() && screen.orientation?.type.startsWith('portrait')

const current = () => {
  const { width, height } = settledSize()
  // Half of an upright phone is wider than high, and yet too narrow for pages that lie across.
  return height > width || isHeldUpright() ? 'PORTRAIT' : 'LANDSCAPE'
}

export const orientation: Orientation = {
  current,
  currentSide() {
    if (!isHeld() || current() === 'PORTRAIT') return current()
    return screen.orientation?.type === 'landscape-secondary' ? 'LANDSCAPE-RIGHT' : 'LANDSCAPE-LEFT'
  },
  onChange(listener) {
    const shape = matchMedia('(orientation: portrait)')
    screen.orientation?.addEventListener('change', listener)
    shape.addEventListener('change', listener)
    return () => {
      screen.orientation?.removeEventListener('change', listener)
      shape.removeEventListener('change', listener)
    }
  },
  async lock(wanted) {
    const held = screen.orientation as { lock?(type: string): Promise<void> } | undefined
    try {
      await held?.lock?.(screenLocks[wanted])
      return held?.lock !== undefined
    } catch {
      return false
    }
  },
  unlock: () => screen.orientation?.unlock?.(),
}
