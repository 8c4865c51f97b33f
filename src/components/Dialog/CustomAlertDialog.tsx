/*
 * Puts a text and two buttons into the shared Dialog, steered through a ref. A showing stores its
 * options in state, from which the box is drawn, and then opens the box. An action missing from
 * those options is taken from the props at the time of the answer.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import type { StyleProp, ViewStyle } from 'react-native'
import { words } from '@/language'
import { scaleSize } from '@/utils/screen'
import { Dialog, type DialogHandle } from './Dialog'
import { Message } from './Message'

export interface CustomAlertDialogOptions {
  title?: string
  /** The message. */
  value?: string
  confirmBtnTitle?: string
  cancelBtnTitle?: string
  confirmAction?: () => unknown
  cancelAction?: () => unknown
}

export interface CustomAlertDialogHandle {
  setDialogVisible(visible: boolean, options?: CustomAlertDialogOptions): void
}

export interface CustomAlertDialogProps extends CustomAlertDialogOptions {
  ref?: Ref<CustomAlertDialogHandle>
  contentStyle?: StyleProp<ViewStyle>
  contentHeight?: number
}

/** A message with two answers; both close it. Every showing brings its own texts and actions. */
export function CustomAlertDialog({ ref, contentStyle, contentHeight, ...props }: CustomAlertDialogProps) {
  const dialog = useRef<DialogHandle>(null)
  const [shown, setShown] = useState<CustomAlertDialogOptions>(() => ({
    ...props,
    confirmBtnTitle: props.confirmBtnTitle ?? words().Prompt.YES,
    cancelBtnTitle: props.cancelBtnTitle ?? words().Prompt.NO,
  }))
  // The empty dependency list is enough, as the handle touches only a ref and a state setter,
  // which stay the same between renders.
  useImperativeHandle(
    ref,
    () => ({
      setDialogVisible(visible, options = {}) {
        // Replaces the earlier options as a whole, so no text of the last question can linger in
        // the next.
        if (visible) setShown(options)
        dialog.current?.setDialogVisible(visible)
      },
    }),
    [],
  )

  function confirm() {
    // Closing comes first: the action may show this dialog again, and a later close would hide
    // that new question.
    dialog.current?.setDialogVisible(false)
    ;(shown.confirmAction ?? props.confirmAction)?.()
  }
  return (
    <Dialog
      ref={dialog}
      title={shown.title}
      style={{ height: scaleSize(250) }}
      confirmBtnTitle={shown.confirmBtnTitle}
      cancelBtnTitle={shown.cancelBtnTitle}
      confirmAction={confirm}
      cancelAction={shown.cancelAction ?? props.cancelAction}
    >
      <Message text={shown.value} style={[{ height: contentHeight }, contentStyle]} />
    </Dialog>
  )
}
