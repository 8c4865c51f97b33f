import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Dialog, type DialogHandle } from '@/components'
import { words } from '@/language'

export interface ModifiedDialogHandle {
  /** With another question, if one is given. */
  setDialogVisible(visible: boolean, info?: string): void
}

interface Props {
  ref?: Ref<ModifiedDialogHandle>
  info?: string
  /** Whoever is asked for this hides the dialog. */
  confirmAction?(): unknown
  cancelAction?(): unknown
}

/** Asks what is to become of a map that has been changed. */
export function ModifiedDialog({ ref, info, confirmAction, cancelAction }: Props) {
  const dialog = useRef<DialogHandle>(null)
  const [question, setQuestion] = useState<string>()
  useImperativeHandle(
    ref,
    () => ({
      setDialogVisible(visible, next) {
        if (next) setQuestion(next)
        dialog.current?.setDialogVisible(visible)
      },
    }),
    [],
  )
  const { YES, NO } = words().Prompt
  return (
    <Dialog
      ref={dialog}
      type="modal"
      info={question ?? info}
      confirmBtnTitle={YES}
      cancelBtnTitle={NO}
      confirmAction={confirmAction}
      cancelAction={cancelAction}
    />
  )
}
