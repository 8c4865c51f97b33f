import { Dialog } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { words } from '@/components/words'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'

/** What takes data in is fetched when there are some. */
const sharedData = () => import('./sharedData')

/** Asks whether to take in what another application has shared. */
export function SharedDataDialog({ onClose }: { onClose(): void }) {
  const { Prompt, Friends, Application } = words()

  async function confirm() {
    onClose()
    GLOBAL.Loading?.setLoading(true, Friends.IMPORT_DATA)
    const isImported = await sharedData()
      .then(({ importSharedData }) => importSharedData())
      .catch((error) => {
        console.warn(`The shared data can't be imported: ${error}`)
        return false
      })
    GLOBAL.Loading?.setLoading(false)
    Toast.show(isImported ? Prompt.IMPORTED_SUCCESS : Prompt.FAILED_TO_IMPORT)
  }
  return (
    <Dialog
      type="modal"
      defaultVisible
      confirmBtnTitle={Prompt.YES}
      cancelBtnTitle={Prompt.CANCEL}
      confirmAction={confirm}
      cancelAction={async () => {
        onClose()
        await (await sharedData()).dropSharedData()
      }}
    >
      <Message text={Application.IMPORT_QUESTION} />
    </Dialog>
  )
}
