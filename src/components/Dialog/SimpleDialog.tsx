import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import type { StyleProp, TextStyle, ViewStyle } from 'react-native'
import { words } from '@/language'
import { scaleSize } from '@/utils/screen'
import { Dialog, type DialogHandle } from './Dialog'
import { Message } from './Message'

export interface SimpleDialogOptions {
  text?: string
  textStyle?: StyleProp<TextStyle>
  /** Runs once the dialog has closed. */
  confirmAction?: () => unknown
  /** Runs once the dialog has closed. */
  cancelAction?: () => unknown
  /** Runs once nobody can answer any more: another question has taken the place, or the dialog has gone. */
  goneAction?: () => unknown
  /** Under the text. */
  renderExtra?: () => ReactNode
  dialogStyle?: StyleProp<ViewStyle>
  showTitleImage?: boolean
  confirmText?: string
  cancelText?: string
  /** In place of picture, text and extra. */
  renderCustomeView?: () => ReactNode
}

export interface SimpleDialogHandle {
  /** Describes the whole dialog: what is left out returns to its default. */
  set(options: SimpleDialogOptions): void
  setVisible(visible: boolean): void
  reset(): void
}

export interface SimpleDialogProps
  extends Pick<SimpleDialogOptions, 'text' | 'confirmAction' | 'cancelAction' | 'renderExtra'> {
  ref?: Ref<SimpleDialogHandle>
  style?: StyleProp<ViewStyle>
  disableBackTouch?: boolean
}

/** One question over the whole screen. `set` says what it asks, `setVisible(true)` asks it. */
export function SimpleDialog({ ref, style, renderExtra, ...props }: SimpleDialogProps) {
  const dialog = useRef<DialogHandle>(null)
  const [options, setOptions] = useState<SimpleDialogOptions>({ renderExtra })
  const gone = useRef<() => unknown>(undefined)
  useImperativeHandle(ref, () => {
    const set = (next: SimpleDialogOptions) => {
      gone.current?.()
      gone.current = next.goneAction
      setOptions(next)
    }
    return {
      set,
      setVisible: (visible) => dialog.current?.setDialogVisible(visible),
      reset: () => set({}),
    }
  }, [])
  useEffect(() => () => void gone.current?.(), [])

  function confirm() {
    dialog.current?.setDialogVisible(false)
    ;(options.confirmAction ?? props.confirmAction)?.()
  }
  const text = options.text ?? props.text
  return (
    <Dialog
      ref={dialog}
      type="modal"
      disableBackTouch={props.disableBackTouch}
      aria-label={text}
      style={[{ height: scaleSize(250) }, style, options.dialogStyle]}
      confirmBtnTitle={options.confirmText ?? words().Friends.CONFIRM}
      cancelBtnTitle={options.cancelText ?? words().Friends.CANCEL}
      confirmAction={confirm}
      cancelAction={options.cancelAction ?? props.cancelAction}
    >
      <Question {...options} text={text} />
    </Dialog>
  )
}

/** Drawn only while it is asked: what callers draw may be gone soon after. */
function Question({ renderCustomeView, renderExtra, text, textStyle, showTitleImage }: SimpleDialogOptions) {
  return (
    renderCustomeView?.() ?? (
      <Message text={text} textStyle={textStyle} withPicture={showTitleImage ?? true}>
        {renderExtra?.()}
      </Message>
    )
  )
}
