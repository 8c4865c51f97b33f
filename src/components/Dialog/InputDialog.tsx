/*
 * Asks for a name in the shared Dialog and checks it on every render, so the error text, the
 * field's mark and the confirm button always agree with what is typed. The options of a showing go
 * before the props for both actions. Confirming passes the name on and leaves the box open; hiding
 * it through the handle or cancelling empties the field and forgets those options.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { type ReturnKeyTypeOptions, StyleSheet, Text, View } from 'react-native'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { size } from '@/styles'
import { isLegalName } from '@/utils/dataUtil'
import { GLOBAL } from '@/utils/GLOBAL'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'
import { Dialog, type DialogHandle } from './Dialog'
import { DialogField } from './DialogField'

export interface InputDialogOptions {
  value?: string
  placeholder?: string
  /**
   * Receives the text after withoutBlanks. If it returns a promise, further confirms wait until
   * that has settled.
   */
  confirmAction?: (value: string) => unknown
  cancelAction?: () => unknown
}

export interface InputDialogHandle {
  setDialogVisible(visible: boolean, options?: InputDialogOptions): void
}

export interface InputDialogProps extends InputDialogOptions {
  ref?: Ref<InputDialogHandle>
  title?: string
  /** Beside the field. */
  label?: string
  confirmBtnTitle?: string
  cancelBtnTitle?: string
  keyboardAppearance?: 'default' | 'light' | 'dark'
  returnKeyType?: ReturnKeyTypeOptions
}

/** Asks for a name, and confirms only one that datasets and files can bear. The owner closes it. */
export function InputDialog(props: InputDialogProps) {
  // The defaults turn a missing value into an empty string, so the effect below compares plain
  // strings and an unrelated render of the owner doesn't wipe what was typed.
  const { value = '', placeholder = '', keyboardAppearance = 'dark', returnKeyType = 'done' } = props
  const dialog = useRef<DialogHandle>(null)
  const [field, setField] = useState({ value, placeholder })
  // Holds only what the current showing brought; an empty object lets the actions of the props
  // through.
  const [options, setOptions] = useState<InputDialogOptions>({})
  // An illegal name disables the confirm button. Enter in the field goes through the same Dialog
  // method, which checks that too, so it can't slip past.
  const { result, error } = isLegalName(field.value, GLOBAL.language)

  function setDialogVisible(visible: boolean, next: InputDialogOptions = {}) {
    setOptions(visible ? next : {})
    // A showing that brings either text sets both: with only the value "a", the placeholder
    // becomes empty. A showing that brings neither keeps the field as it is, and hiding clears
    // both.
    if (!visible || next.value !== undefined || next.placeholder !== undefined)
      setField({ value: (visible && next.value) || '', placeholder: (visible && next.placeholder) || '' })
    dialog.current?.setDialogVisible(visible)
  }
  useImperativeHandle(props.ref, () => ({ setDialogVisible }))
  // Follows later changes of the props, and replaces typed text when one of them changes.
  useEffect(() => setField({ value, placeholder }), [value, placeholder])

  return (
    <Dialog
      ref={dialog}
      title={props.title}
      style={{ height: scaleSize(250) }}
      confirmBtnTitle={props.confirmBtnTitle || words().Prompt.YES}
      cancelBtnTitle={props.cancelBtnTitle || words().Prompt.NO}
      confirmBtnDisable={!result}
      confirmAction={() => (options.confirmAction ?? props.confirmAction)?.(withoutBlanks(field.value))}
      cancelAction={() => {
        ;(options.cancelAction ?? props.cancelAction)?.()
        // Dialog has closed the box by now; this call is for the rest, emptying the field and
        // dropping the options.
        setDialogVisible(false)
      }}
    >
      <View style={styles.content}>
        <View style={styles.row}>
          {Boolean(props.label) && (
            <Text style={[styles.label, { fontSize: size.fontSize.fontSizeLg }]}>{props.label}</Text>
          )}
          <DialogField
            autoFocus
            aria-label={placeholder || props.label || props.title}
            isWrong={field.value !== '' && !result}
            value={field.value}
            placeholder={field.placeholder}
            keyboardAppearance={keyboardAppearance}
            returnKeyType={returnKeyType}
            onChangeText={(text) => setField({ ...field, value: text })}
            onSubmitEditing={() => dialog.current?.confirm()}
            submitBehavior="submit"
          />
        </View>
        <Text
          numberOfLines={2}
          role="status"
          style={[
            styles.error,
            { fontSize: size.fontSize.fontSizeXs, minHeight: size.fontSize.fontSizeXs * 2.6 },
          ]}
        >
          {error}
        </Text>
      </View>
    </Dialog>
  )
}

const styles = StyleSheet.create({
  content: { paddingTop: 16, paddingHorizontal: 20, gap: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { maxWidth: '40%', color: look.ink },
  error: { color: look.alarm, textAlign: 'center' },
})
