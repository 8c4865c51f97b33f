import { type ReactNode, type Ref, useId, useImperativeHandle, useRef, useState } from 'react'
import {
  Modal,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native'
import { words } from '@/language'
import { size, zIndexLevel } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { Button } from '../Button/Button'
import { look } from '../look'
import { useBackKey } from '../useBackKey'
import { useModalKeys } from './useModalKeys'

/** Which of its buttons is held down. */
interface Held {
  confirmPress: boolean
  cancelPress: boolean
}
const noneHeld: Held = { confirmPress: false, cancelPress: false }

export interface DialogHandle {
  setDialogVisible(visible: boolean): void
  getState(): { visible: boolean } & Held
  /** Does what the confirm button does; for a field whose Enter key confirms. */
  confirm(): void
}

export interface DialogProps {
  ref?: Ref<DialogHandle>
  /** "modal" lies over the whole screen, "non_modal" over the view that holds the dialog. */
  type?: 'modal' | 'non_modal'
  title?: string
  info?: string
  /** What screen readers say when a dialog opens that has neither; without it, what it contains. */
  'aria-label'?: string
  /** Drawn above the box. */
  header?: ReactNode
  children?: ReactNode
  showBtns?: boolean
  confirmBtnVisible?: boolean
  cancelBtnVisible?: boolean
  confirmBtnDisable?: boolean
  cancelBtnDisable?: boolean
  confirmBtnTitle?: string
  cancelBtnTitle?: string
  onlyOneBtn?: boolean
  /** The dialog stays open; while a promise that this answers is pending, further confirms do nothing. */
  confirmAction?: () => unknown
  /** The dialog closes afterwards. */
  cancelAction?: () => unknown
  /** The device's back key closes a modal dialog. */
  backHide?: boolean
  /** When false, a tap beside the box does what the cancel button does. */
  disableBackTouch?: boolean
  defaultVisible?: boolean
  /** Modal only: draws a backing of the box's width, this opaque. */
  opacity?: number
  activeOpacity?: number
  /** Of the box. Its height is the least that it takes: long texts make it higher. */
  style?: StyleProp<ViewStyle>
  backgroundStyle?: StyleProp<ViewStyle>
  opacityStyle?: StyleProp<ViewStyle>
  titleStyle?: StyleProp<TextStyle>
  infoStyle?: StyleProp<TextStyle>
  confirmBtnStyle?: StyleProp<ViewStyle>
  cancelBtnStyle?: StyleProp<ViewStyle>
  confirmTitleStyle?: StyleProp<TextStyle>
  cancelTitleStyle?: StyleProp<TextStyle>
}

/** The box that every question is asked in. */
export function Dialog(props: DialogProps) {
  const { type = 'non_modal' } = props
  const [visible, setVisible] = useState(props.defaultVisible ?? false)
  const isOpen = useRef(visible)
  /** Changes with every showing, so that an old confirm doesn't hold up a new question. */
  const showing = useRef(0)
  const held = useRef(noneHeld)
  const [running, setRunning] = useState<number>()
  const content = useId()

  function setDialogVisible(next: boolean) {
    if (next === isOpen.current) return
    isOpen.current = next
    held.current = noneHeld
    if (next) showing.current += 1
    setVisible(next)
  }
  async function confirm() {
    const mine = showing.current
    if (props.confirmBtnDisable || running === mine) return
    const answer = props.confirmAction?.()
    if (!(answer instanceof Promise)) return
    setRunning(mine)
    try {
      await answer
    } finally {
      setRunning((now) => (now === mine ? undefined : now))
    }
  }
  function cancel() {
    if (props.cancelBtnDisable) return
    // First closed, so that the action can ask the next question in the same dialog.
    setDialogVisible(false)
    props.cancelAction?.()
  }
  useImperativeHandle(props.ref, () => ({
    setDialogVisible,
    getState: () => ({ visible: isOpen.current, ...held.current }),
    confirm,
  }))

  useBackKey(visible && type === 'modal', () => {
    if (props.backHide) setDialogVisible(false)
  })

  if (!visible) return null
  const title = props.title || props.info || props['aria-label']
  const name = title ? { 'aria-label': title } : { 'aria-labelledby': content }
  const box = (
    <Box
      {...{ ...props, confirm, cancel, name, content }}
      hold={(change) => {
        held.current = { ...held.current, ...change }
      }}
      isRunning={running === showing.current}
    />
  )
  if (type !== 'modal') return <View style={styles.layer}>{box}</View>
  return (
    <Modal transparent visible {...name}>
      {box}
    </Modal>
  )
}

Dialog.Type = { MODAL: 'modal', NON_MODAL: 'non_modal' } as const

interface BoxProps extends DialogProps {
  confirm(): void
  cancel(): void
  hold(change: Partial<Held>): void
  isRunning: boolean
  name: Pick<ViewProps, 'aria-label' | 'aria-labelledby'>
  /** Identifies what the dialog contains. */
  content: string
}

function Box({ confirm, cancel, hold, isRunning, name, content, ...props }: BoxProps) {
  const { showBtns = true, confirmBtnVisible = true, cancelBtnVisible = true } = props
  const box = useRef<View>(null)
  useModalKeys(box, {
    confirm: () => showBtns && confirmBtnVisible && confirm(),
    cancel: () => showBtns && cancelBtnVisible && cancel(),
  })
  const { height: minHeight, ...style } = StyleSheet.flatten(props.style) ?? {}
  const width = Math.max(320, scaleSize(450))

  return (
    <View style={[styles.dim, props.type === 'modal' && styles.overScreen, props.backgroundStyle]}>
      {props.disableBackTouch === false && (
        <Pressable tabIndex={-1} aria-hidden onPress={cancel} style={styles.beside} />
      )}
      {props.header}
      {props.type === 'modal' && props.opacity !== undefined && (
        <View style={[styles.backing, { width, opacity: props.opacity }, props.opacityStyle]} />
      )}
      <View
        ref={box}
        // Over the whole screen, the layer around it is the dialog.
        {...(props.type !== 'modal' && { role: 'dialog', 'aria-modal': true, ...name })}
        // Messages keep clear of it.
        {...{ dataSet: { question: true } }}
        tabIndex={-1}
        style={[styles.box, { width, minHeight }, style]}
      >
        {Boolean(props.title) && (
          <Text
            role="heading"
            style={[styles.title, { fontSize: size.fontSize.fontSizeXl }, props.titleStyle]}
          >
            {props.title}
          </Text>
        )}
        {Boolean(props.info) && (
          <Text style={[styles.info, { fontSize: size.fontSize.fontSizeLg }, props.infoStyle]}>
            {props.info}
          </Text>
        )}
        <View id={content} style={styles.content}>
          {props.children}
        </View>
        {showBtns && (
          <View style={[styles.bar, props.onlyOneBtn && styles.centred]}>
            {cancelBtnVisible && (
              <Button
                type="GRAY"
                title={props.cancelBtnTitle || words().Prompt.CANCEL}
                isReady={!props.cancelBtnDisable}
                activeOpacity={props.activeOpacity}
                onPress={cancel}
                onHold={(cancelPress) => hold({ cancelPress })}
                style={[styles.button, props.cancelBtnStyle]}
                titleStyle={props.cancelTitleStyle}
              />
            )}
            {confirmBtnVisible && (
              <Button
                title={props.confirmBtnTitle || words().Prompt.CONFIRM}
                isReady={!props.confirmBtnDisable}
                isRunning={isRunning}
                activeOpacity={props.activeOpacity}
                onPress={confirm}
                onHold={(confirmPress) => hold({ confirmPress })}
                style={[styles.button, props.confirmBtnStyle]}
                titleStyle={props.confirmTitleStyle}
              />
            )}
          </View>
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', inset: 0, zIndex: zIndexLevel.FOUR },
  dim: {
    flex: 1,
    padding: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.3)',
  },
  // The box stays above the keyboard.
  overScreen: { paddingBottom: 'calc(12px + var(--covered-bottom, 0px))' as unknown as number },
  beside: { position: 'absolute', inset: 0, cursor: 'auto' },
  backing: { position: 'absolute', top: 0, bottom: 0 },
  box: {
    maxWidth: '100%',
    maxHeight: '100%',
    borderRadius: 14,
    overflow: 'hidden',
    backgroundColor: look.surface,
    boxShadow: '0 8px 32px rgba(0, 0, 0, 0.24)',
    outlineStyle: 'none',
    animationKeyframes: { '0%': { opacity: 0 }, '100%': { opacity: 1 } },
    animationDuration: '120ms',
  },
  title: {
    paddingTop: 18,
    paddingHorizontal: 20,
    color: look.ink,
    fontWeight: '600',
    textAlign: 'center',
    whiteSpace: 'pre-wrap',
  },
  info: {
    paddingTop: 10,
    paddingHorizontal: 20,
    color: look.ink,
    textAlign: 'center',
    whiteSpace: 'pre-wrap',
  },
  content: {
    minHeight: 18,
    flexGrow: 1,
    flexShrink: 1,
    // Where it is higher than its place, its beginning can be scrolled to.
    justifyContent: 'safe center' as 'center',
    overflowY: 'auto',
  },
  // Long titles stand below one another, with what does it on top.
  bar: { padding: 14, gap: 10, flexDirection: 'row', flexWrap: 'wrap-reverse' },
  centred: { justifyContent: 'center' },
  button: {
    flexGrow: 1,
    flexBasis: '40%',
    minWidth: 'max-content',
    maxWidth: '100%',
    paddingHorizontal: 12,
  } as object,
})
