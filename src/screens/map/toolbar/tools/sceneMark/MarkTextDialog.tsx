/*
 * Asks for a text and writes it into the scene at a given place. The dialog opens itself once it
 * is mounted, so a parent shows it by rendering it and takes it away when done is called.
 * Confirming checks the text first: a bad one marks the field and keeps the dialog open, a good
 * one is added before done.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { OScene } from '@/bridge/EngineBridge'
import { Dialog, type DialogHandle } from '@/components'
import { DialogField } from '@/components/Dialog/DialogField'
import { look } from '@/components/look'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { size } from '@/styles'

export interface TextPoint {
  pointX: number
  pointY: number
  pointZ: number
}

/**
 * done is called after cancelling as well as after adding, so it doesn't tell the parent which of
 * the two it was.
 */
interface Props {
  place: TextPoint
  done(): void
}

/** Asks what is to be read at a place of the scene. */
export function MarkTextDialog({ place: { pointX, pointY, pointZ }, done }: Props) {
  const dialog = useRef<DialogHandle>(null)
  const [text, setText] = useState('')
  const [isWrong, setWrong] = useState(false)
  // The handle exists only after the first render, hence an effect; the empty list makes it run on
  // mounting only.
  useEffect(() => dialog.current?.setDialogVisible(true), [])

  async function confirm() {
    if (!isMarkText(text)) return setWrong(true)
    // The text goes to the scene as typed; blanks are left out only for the check.
    await OScene.addGeoText(pointX, pointY, pointZ, text)
    done()
  }
  const { CONFIRM, CANCEL, PLEASE_ENTER_TEXT } = words().Prompt
  return (
    <Dialog
      ref={dialog}
      type="modal"
      backHide
      confirmBtnTitle={CONFIRM}
      cancelBtnTitle={CANCEL}
      confirmAction={confirm}
      cancelAction={done}
    >
      <View style={styles.content}>
        <View style={styles.row}>
          <DialogField
            autoFocus
            aria-label={PLEASE_ENTER_TEXT}
            placeholder={PLEASE_ENTER_TEXT}
            isWrong={isWrong}
            value={text}
            onChangeText={(next) => {
              setText(next)
              // The mark goes with the next keystroke, and the text isn't judged again until it is
              // confirmed.
              setWrong(false)
            }}
            onSubmitEditing={() => dialog.current?.confirm()}
            submitBehavior="submit"
          />
        </View>
        <Text role="status" style={[styles.error, { fontSize: size.fontSize.fontSizeSm }]}>
          {isWrong && words().Friends.INPUT_INVALID}
        </Text>
      </View>
    </Dialog>
  )
}

/**
 * 'Gate 2' passes. 'A&B' fails because of the sign, and text that withoutBlanks leaves empty fails
 * too.
 */
const isMarkText = (text: string) => withoutBlanks(text) !== '' && !/[@#$%^&*]/.test(text)

const styles = StyleSheet.create({
  content: { paddingTop: 20, paddingHorizontal: 20, gap: 6 },
  row: { flexDirection: 'row' },
  error: { minHeight: 20, color: look.alarm, textAlign: 'center' },
})
