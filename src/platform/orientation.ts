/** LEFT and RIGHT say where the top of the device points. */
export type OrientationName = 'PORTRAIT' | 'LANDSCAPE' | 'LANDSCAPE-LEFT' | 'LANDSCAPE-RIGHT'

export interface Orientation {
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

// A keyboard on the screen makes the window low and wide, so a device of fingers is asked how it is held; a
// window on a desk has the shape that it was given.
const isHeld = () => matchMedia('(pointer: coarse)').matches

const current = () => {
  // Some builds of WebKit don't know how the screen is turned.
  const type = isHeld() ? screen.orientation?.type : undefined
  const isUpright = type ? type.startsWith('portrait') : matchMedia('(orientation: portrait)').matches
  return isUpright ? 'PORTRAIT' : 'LANDSCAPE'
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
