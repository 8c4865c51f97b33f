import type { Ref } from 'react'
import { Dialog, type DialogHandle } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { words } from '@/language'

/** Asks the user to look south, so that things lie on the earth as they lie in the picture. */
export function AskSouth({ ref, onConfirm }: { ref: Ref<DialogHandle>; onConfirm(): void }) {
  const { Profile, Prompt } = words()
  return (
    <Dialog
      ref={ref}
      type="non_modal"
      confirmBtnTitle={Prompt.CONFIRM}
      cancelBtnVisible={false}
      confirmAction={onConfirm}
    >
      <Message text={Profile.MAP_AR_DATUM_PLEASE_TOWARDS_SOUTH} withPicture />
    </Dialog>
  )
}
