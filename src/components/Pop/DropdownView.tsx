/*
 * Keeps a layer that its owner opens through the handle, and renders nothing while it is hidden,
 * so the children mount afresh at each opening and lose their state when it closes. Once it shows,
 * a tap on the backdrop and the Escape key take the same way out.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { keepTabInside } from '../keepTabInside'
import { useOwnKeyboard } from '../useOwnKeyboard'

export interface DropdownViewHandle {
  setVisible(visible: boolean): void
}

export interface DropdownViewProps {
  ref?: Ref<DropdownViewHandle>
  /** In place of hiding it. */
  onBackgroudPress?: () => void
  backgrourdColor?: string
  children?: ReactNode
}

/** Lays its children over the view that holds it, and dims the rest. */
export function DropdownView({ ref, onBackgroudPress, backgrourdColor, children }: DropdownViewProps) {
  const [visible, setVisible] = useState(false)
  useImperativeHandle(ref, () => ({ setVisible }), [])
  const layer = useRef<View>(null)
  useOwnKeyboard(layer, visible)
  if (!visible) return null
  // With `onBackgroudPress` given, nothing here hides the layer: it stays until the owner calls
  // `setVisible(false)`.
  const leave = onBackgroudPress ?? (() => setVisible(false))
  return (
    <View
      ref={layer}
      tabIndex={-1}
      onKeyDown={(event) => {
        // Runs ahead of the Escape check because that check returns early for other keys, Tab
        // among them.
        keepTabInside(event, event.currentTarget)
        if (event.key !== 'Escape') return
        event.preventDefault()
        leave()
      }}
      style={styles.layer}
    >
      <Pressable
        tabIndex={-1}
        aria-hidden
        onPress={() => leave()}
        style={[styles.background, { backgroundColor: backgrourdColor ?? 'rgba(0, 0, 0, 0.3)' }]}
      />
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    top: 0,
    left: 0,
    width: '100%',
    height: '100%',
    zIndex: 1,
    outlineStyle: 'none',
  },
  background: { position: 'absolute', inset: 0 },
})
