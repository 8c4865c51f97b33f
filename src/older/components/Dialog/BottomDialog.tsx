/*
 * Wraps the shared modal dialog around a text, with one button to save and one to clear. The owner
 * sets its visibility through the ref, which passes the call on to the inner dialog; the text
 * comes in as a property and goes back unchanged on confirmation.
 */
import { type Ref, useImperativeHandle, useRef } from 'react'
import type { StyleProp, TextStyle } from 'react-native'
import { Dialog, type DialogHandle } from '@/components/Dialog/Dialog'
import { Message } from '@/components/Dialog/Message'
import { words } from '@/language'
import { scaleSize } from '@/utils/screen'

export interface BottomDialogHandle {
  setVisible(visible: boolean): void
}

export interface BottomDialogProps {
  ref?: Ref<BottomDialogHandle>
  title?: string
  /** What it shows, and hands to `confirmAction`. */
  text?: string
  confirmAction?: (text: string) => unknown
  /**
   * Isn't promised the text, unlike `confirmAction`.
   */
  cancelAction?: () => unknown
  textStyle?: StyleProp<TextStyle>
}

/** A text to save or to clear. */
export function BottomDialog({ ref, title, text = '', textStyle, ...props }: BottomDialogProps) {
  const dialog = useRef<DialogHandle>(null)
  // The handle can stay the same for good, because it looks up `dialog.current` at each call.
  // While no inner dialog is attached, the call does nothing.
  useImperativeHandle(ref, () => ({ setVisible: (visible) => dialog.current?.setDialogVisible(visible) }), [])
  return (
    <Dialog
      ref={dialog}
      type="modal"
      title={title}
      style={{ height: scaleSize(240) }}
      confirmBtnTitle={words().Profile.SAVE}
      cancelBtnTitle={words().Analyst_Labels.CLEAR}
      confirmAction={() => props.confirmAction?.(text)}
      cancelAction={props.cancelAction}
    >
      <Message text={text} textStyle={textStyle} withPicture={false} />
    </Dialog>
  )
}
