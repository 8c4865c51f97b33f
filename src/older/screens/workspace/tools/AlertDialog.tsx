/*
 * Shows a dialog with a column of buttons in place of its usual ones, opened and closed through
 * the ref.
 */
import { type Ref, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { Button, Dialog, type DialogHandle } from '@/components'

interface Props {
  ref?: Ref<DialogHandle>
  Alerttitle?: string
  /**
   * The titles serve as React keys, so they have to differ within one dialog. An action has to
   * close the dialog if it should go away.
   */
  childrens?: readonly { btnTitle: string; action(): void }[]
  /** The back key hides it. */
  backHide?: boolean
}

/** Several ways on. Each of them closes the dialog itself. */
export function AlertDialog({ ref, Alerttitle, childrens = [], backHide }: Props) {
  const own = useRef<DialogHandle>(null)
  return (
    <Dialog ref={ref ?? own} type="modal" title={Alerttitle} showBtns={false} backHide={backHide}>
      <View style={styles.buttons}>
        {childrens.map(({ btnTitle, action }) => (
          <Button key={btnTitle} title={btnTitle} onPress={action} />
        ))}
      </View>
    </Dialog>
  )
}

const styles = StyleSheet.create({ buttons: { padding: 20, gap: 10 } })
