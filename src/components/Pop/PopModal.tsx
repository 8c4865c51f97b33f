import { type ReactNode, type Ref, useImperativeHandle } from 'react'
import { Modal, Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { color } from '@/styles'
import { covered } from '../covered'
import { wantsCalm } from '../glide'
import { useBackKey } from '../useBackKey'
import { useVisible } from '../useVisible'
import { sheet } from './sheet'

export interface PopModalHandle {
  /** Toggles without a flag. `changed` is not called when the panel already is as wanted. */
  setVisible(visible?: boolean, changed?: () => void): void
  getVisible(): boolean
}

export interface PopModalProps {
  ref?: Ref<PopModalHandle>
  /** What screen readers say when the panel opens. */
  'aria-label': string
  /** Called just before the user closes the panel. */
  onCloseModal?: () => void
  contentStyle?: StyleProp<ViewStyle>
  /** Of what dims the rest. */
  overLayerStyle?: StyleProp<ViewStyle>
  children?: ReactNode
}

/** A panel at the bottom edge of the whole screen. A tap beside it and the back key close it. */
export function PopModal({
  ref,
  onCloseModal,
  contentStyle,
  overLayerStyle,
  children,
  ...name
}: PopModalProps) {
  const { visible, setVisible, getVisible } = useVisible()
  useImperativeHandle(ref, () => ({ setVisible, getVisible }), [setVisible, getVisible])
  function close() {
    onCloseModal?.()
    setVisible(false)
  }
  useBackKey(visible, close)

  return (
    <Modal
      transparent
      visible={visible}
      animationType={wantsCalm() ? 'none' : 'fade'}
      onRequestClose={close}
      {...name}
    >
      <Pressable tabIndex={-1} aria-hidden onPress={close} style={[styles.dim, overLayerStyle]} />
      <View style={[sheet, styles.content, contentStyle]}>{children}</View>
    </Modal>
  )
}

const styles = StyleSheet.create({
  dim: { flex: 1, backgroundColor: color.modalBgColor ?? 'rgba(0, 0, 0, 0.5)' },
  content: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    maxHeight: '100%',
    paddingBottom: covered.bottom,
  },
})
