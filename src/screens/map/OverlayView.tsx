import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Pressable, StyleSheet } from 'react-native'
import { zIndexLevel } from '@/styles'

export interface OverlayViewHandle {
  setVisible(visible: boolean): void
  getVisible(): boolean
  /** Taps go to the map, though it is still dimmed: something has been chosen, and its tool is on the way. */
  letThrough(isOpen: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    OverlayView?: OverlayViewHandle | null
  }
}

/** Dims the map behind a tool's list and takes the taps beside that. */
export function OverlayView({ ref, onPress }: { ref?: Ref<OverlayViewHandle>; onPress: () => void }) {
  const isShown = useRef(false)
  const [visible, setShown] = useState(false)
  const [isOpen, letThrough] = useState(false)
  useImperativeHandle(
    ref,
    () => ({
      setVisible(next) {
        isShown.current = next
        setShown(next)
      },
      getVisible: () => isShown.current,
      letThrough,
    }),
    [],
  )
  if (!visible) return null
  return (
    <Pressable tabIndex={-1} aria-hidden onPress={onPress} style={[styles.layer, isOpen && styles.open]} />
  )
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    inset: 0,
    zIndex: zIndexLevel.THREE,
    // The map stays readable behind a list of things to do with it.
    backgroundColor: 'rgba(48, 48, 48, 0.4)',
  },
  open: { pointerEvents: 'none' },
})
