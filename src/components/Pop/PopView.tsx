import {
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { color, zIndexLevel } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { glide } from '../glide'
import { keepTabInside } from '../keepTabInside'
import { useBackKey } from '../useBackKey'
import { useDevice } from '../useDevice'
import { useOwnKeyboard } from '../useOwnKeyboard'
import { useVisible } from '../useVisible'
import { sheet } from './sheet'

export interface PopViewHandle {
  /** Toggles without a flag. `changed` is called at once, and not when the panel already is as wanted. */
  setVisible(visible?: boolean, changed?: () => void): void
}

export interface PopViewProps {
  ref?: Ref<PopViewHandle>
  /** True opens a closed panel whenever the owner draws it; false changes nothing. */
  modalVisible?: boolean
  /** Called with false after a tap beside the panel has closed it. */
  showFullMap?: (full: boolean) => void
  contentStyle?: StyleProp<ViewStyle>
  /** Of what dims the rest. */
  overLayerStyle?: StyleProp<ViewStyle>
  children?: ReactNode
}

/**
 * A panel that rises from the bottom edge of the view that holds it. A tap beside it and the back key close it; it keeps
 * its content meanwhile.
 */
export function PopView(props: PopViewProps) {
  const { width, height } = useDevice()
  const { visible, setVisible } = useVisible()
  useImperativeHandle(props.ref, () => ({ setVisible }), [setVisible])
  // The record of properties is a new one only when the owner draws.
  useEffect(() => {
    if (props.modalVisible) setVisible(true)
  }, [props, setVisible])

  const close = () => setVisible(false, () => props.showFullMap?.(false))
  useBackKey(visible, close)
  const content = useRef<View>(null)
  useOwnKeyboard(content, visible)

  const layer = useRef<View>(null)
  const [room, setRoom] = useState(height)
  useLayoutEffect(() => {
    if (!visible) return
    const panel = layer.current as unknown as HTMLElement
    // A bar below the view that holds the panel isn't the panel's. It comes and goes as the device is turned.
    const measure = () =>
      setRoom(
        panel.getBoundingClientRect().bottom -
          (document.getElementById('root')?.getBoundingClientRect().top ?? 0),
      )
    measure()
    const watch = new ResizeObserver(measure)
    watch.observe(panel.parentElement!)
    return () => watch.disconnect()
  }, [visible])
  return (
    <View
      ref={layer}
      inert={!visible}
      style={[
        styles.layer,
        // What is still hidden can't take the keyboard.
        visible ? glide('opacity') : glide('opacity', 'visibility'),
        { height: Math.max(width, height) },
        visible ? styles.open : styles.closed,
      ]}
    >
      <Pressable tabIndex={-1} aria-hidden onPress={close} style={[styles.dim, props.overLayerStyle]} />
      <View
        ref={content}
        tabIndex={-1}
        onKeyDown={(event) => keepTabInside(event, event.currentTarget)}
        style={[
          sheet,
          styles.content,
          glide('transform'),
          { minHeight: scaleSize(80), maxHeight: room, transform: [{ translateY: visible ? 0 : 48 }] },
          props.contentStyle,
        ]}
      >
        {props.children}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    zIndex: zIndexLevel.FIVE,
    justifyContent: 'flex-end',
  },
  open: { opacity: 1, visibility: 'visible' },
  closed: { opacity: 0, visibility: 'hidden', pointerEvents: 'none' },
  dim: { position: 'absolute', inset: 0, backgroundColor: color.modalBgColor ?? 'rgba(0, 0, 0, 0.5)' },
  content: { width: '100%', outlineStyle: 'none' },
})
