/*
 * Opens each dialog from a button through its ref; whether a dialog is visible isn't kept as state
 * here. Some texts are props, while others travel with the opening call. Two dialogs stand outside
 * any box, and the other three share a box of fixed size because they cover the view that holds
 * them. Confirming is answered with toasts.
 */
import { useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import {
  Button,
  CustomAlertDialog,
  type CustomAlertDialogHandle,
  CustomInputDialog,
  type CustomInputDialogHandle,
  Dialog,
  type DialogHandle,
  InputDialog,
  type InputDialogHandle,
  SimpleDialog,
  type SimpleDialogHandle,
} from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'

/**
 * Resolves after the given time and never rejects; it plays the part of slow work in a confirm
 * action.
 */
const after = (milliseconds: number) => new Promise((done) => setTimeout(done, milliseconds))

export function Dialogs() {
  const { Prompt, Profile, Friends } = words()
  // Each handle is null until its dialog has mounted, so every call through it is optional.
  const modal = useRef<DialogHandle>(null)
  const name = useRef<InputDialogHandle>(null)
  const text = useRef<CustomInputDialogHandle>(null)
  const message = useRef<CustomAlertDialogHandle>(null)
  const question = useRef<SimpleDialogHandle>(null)

  return (
    <>
      <Sample name="Press to open">
        <View style={styles.row}>
          <Button title="Dialog" onPress={() => modal.current?.setDialogVisible(true)} />
          <Button
            title="InputDialog"
            onPress={() => name.current?.setDialogVisible(true, { value: '1road' })}
          />
          <Button
            title="CustomInputDialog"
            onPress={() =>
              text.current?.setDialogVisible(true, {
                title: Prompt.ENTER_NAME,
                value: 'Harbour',
                // Answers with a promise: after 1.5 seconds it shows the value and resolves to
                // whether there was any text, so 'Harbour' gives true and '' gives false.
                async confirmAction(value) {
                  await after(1500)
                  Toast.show(value)
                  return value !== ''
                },
              })
            }
          />
          <Button
            title="CustomAlertDialog"
            onPress={() =>
              message.current?.setDialogVisible(true, {
                value: Prompt.DELETE_CONFIRM,
                confirmBtnTitle: Prompt.DELETE,
                cancelBtnTitle: Prompt.CANCEL,
                confirmAction: () => Toast.show(Prompt.DELETED_SUCCESS),
              })
            }
          />
          <Button
            title="SimpleDialog"
            onPress={() => {
              // The text is set before the dialog is shown, so that it opens with this question
              // and not with what it held before.
              question.current?.set({ text: Friends.DEL_GROUP_CONFIRM2 })
              question.current?.setVisible(true)
            }}
          />
        </View>
      </Sample>
      <Dialog ref={modal} type="modal" backHide title={Profile.MAP} info={Prompt.CONFIRM_EXIT} />
      <SimpleDialog ref={question} />
      <Sample name="These lie over the view that holds them">
        <View style={styles.owner}>
          <InputDialog
            ref={name}
            title={Prompt.ENTER_NAME}
            confirmAction={(value) => {
              Toast.show(value)
              // This action returns nothing, so it closes the dialog itself, unlike the
              // CustomInputDialog action above, which reports a boolean.
              name.current?.setDialogVisible(false)
            }}
          />
          <CustomInputDialog ref={text} />
          <CustomAlertDialog ref={message} />
        </View>
      </Sample>
    </>
  )
}

/**
 * `owner` has a height of its own since the dialogs in it lie over the view and can't be relied on
 * to give it one.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  owner: { width: '100%', height: 360, backgroundColor: '#DBDFE5' },
})
