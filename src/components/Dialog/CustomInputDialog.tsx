/*
 * Asks for a line of text in the shared Dialog and hands it to the confirm action. Each showing
 * replaces the options and the typed value, then focuses the field after a short wait. Confirming,
 * by button or by the Enter key, waits for the action's answer, and only a truthy one closes the
 * box. A counter ties each answer to the showing it was given for.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import {
  type KeyboardTypeOptions,
  type ReturnKeyTypeOptions,
  StyleSheet,
  type TextInput,
  View,
} from 'react-native'
import { words } from '@/language'
import { scaleSize } from '@/utils/screen'
import { textAfter } from '../Input/typedNumber'
import { Dialog, type DialogHandle } from './Dialog'
import { DialogField } from './DialogField'

export interface CustomInputDialogOptions {
  title?: string
  value?: string
  placeholder?: string
  confirmBtnTitle?: string
  cancelBtnTitle?: string
  keyboardType?: KeyboardTypeOptions
  returnKeyType?: ReturnKeyTypeOptions
  keyboardAppearance?: 'default' | 'light' | 'dark'
  /** The dialog closes when this answers something truthy. */
  confirmAction?: (value: string) => unknown
  /**
   * Dialog has already closed the box when this runs.
   */
  cancelAction?: () => unknown
}

export interface CustomInputDialogHandle {
  setDialogVisible(visible: boolean, options?: CustomInputDialogOptions): void
}

export interface CustomInputDialogProps extends CustomInputDialogOptions {
  ref?: Ref<CustomInputDialogHandle>
}

/** Asks for any text. Every showing brings its own title, buttons and actions. */
export function CustomInputDialog({ ref, ...props }: CustomInputDialogProps) {
  const dialog = useRef<DialogHandle>(null)
  // Empty while the dialog is hidden, since Dialog then draws nothing.
  const field = useRef<TextInput>(null)
  const [shown, setShown] = useState<CustomInputDialogOptions>(() => ({
    ...props,
    confirmBtnTitle: props.confirmBtnTitle ?? words().Prompt.YES,
    cancelBtnTitle: props.cancelBtnTitle ?? words().Prompt.NO,
  }))
  const [value, setValue] = useState(props.value ?? '')
  const focusTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** Changes with every showing: a late answer to an earlier one must not close it. */
  const showing = useRef(0)

  useImperativeHandle(
    ref,
    () => ({
      setDialogVisible(visible, options = {}) {
        dialog.current?.setDialogVisible(visible)
        // Hiding leaves the counter, the options and the text alone; they are replaced at the next
        // showing.
        if (!visible) return
        showing.current += 1
        setShown(options)
        setValue(options.value ?? '')
        // Two showings in quick succession would otherwise leave two timers running.
        clearTimeout(focusTimer.current)
        // The field is mounted only by the render that follows, so it can't be focused at once.
        focusTimer.current = setTimeout(() => field.current?.focus(), 100)
      },
    }),
    [],
  )
  // Stops a focus that is still due when the component goes away.
  useEffect(() => () => clearTimeout(focusTimer.current), [])

  // Being async, this gives Dialog a promise, and Dialog ignores further confirms of the same
  // showing until it settles.
  async function confirm() {
    const mine = showing.current
    const isDone = await (shown.confirmAction ?? props.confirmAction)?.(value)
    // If showing 1 is confirmed, hidden and followed by showing 2, the late answer finds 1 against
    // 2 and leaves the box open. A rejected action never gets here, so the box stays open too.
    if (isDone && mine === showing.current) dialog.current?.setDialogVisible(false)
  }
  function cancel() {
    ;(shown.cancelAction ?? props.cancelAction)?.()
    setValue('')
  }

  return (
    <Dialog
      ref={dialog}
      title={shown.title}
      style={{ height: scaleSize(250) }}
      confirmBtnTitle={shown.confirmBtnTitle}
      cancelBtnTitle={shown.cancelBtnTitle}
      confirmAction={confirm}
      cancelAction={cancel}
    >
      <View style={styles.content}>
        <DialogField
          ref={field}
          aria-label={shown.title || shown.placeholder}
          value={value}
          placeholder={shown.placeholder}
          keyboardType={shown.keyboardType}
          keyboardAppearance={shown.keyboardAppearance}
          returnKeyType={shown.returnKeyType}
          onChangeText={(typed) => setValue(textAfter(value, typed, shown.keyboardType))}
          onSubmitEditing={() => dialog.current?.confirm()}
          submitBehavior="submit"
        />
      </View>
    </Dialog>
  )
}

const styles = StyleSheet.create({
  content: { flexDirection: 'row', paddingVertical: 16, paddingHorizontal: 20 },
})
