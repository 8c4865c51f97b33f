/*
 * Asks about shared data and then either imports or drops them, through a module that is loaded on
 * demand. During the import the global overlay is shown, and the outcome is told together with the
 * notes on what was left out.
 */
import { Dialog } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { showOutcome, whyNotImported } from '@/utils/whyFailed'

/** What takes data in is fetched when there are some. */
const sharedData = () => import('./sharedData')

/** Asks whether to take in what another application has shared. */
export function SharedDataDialog({ onClose }: { onClose(): void }) {
  const { Prompt, Friends, Application } = words()

  async function confirm() {
    onClose()
    GLOBAL.Loading?.setLoading(true, Friends.IMPORT_DATA)
    let reason = ''
    const leftOut: string[] = []
    const onFailure = (error: Error) => {
      // Keeps the first reason that isn't empty; later failures don't replace it.
      reason ||= whyNotImported(error)
    }
    const onLeftOut = (note: string) => leftOut.push(note)
    const isImported = await sharedData()
      .then(({ importSharedData }) => importSharedData({ onFailure, onLeftOut }))
      .catch((error) => {
        console.warn(`The shared data can't be imported: ${error}`)
        onFailure(error)
        // Turning an error into false lets the code below run in either case, so the overlay is
        // taken away after a failure too.
        return false
      })
    GLOBAL.Loading?.setLoading(false)
    if (isImported) showOutcome(Prompt.IMPORTED_SUCCESS, leftOut.join('\n'))
    else showOutcome(Prompt.FAILED_TO_IMPORT, [reason, ...leftOut].filter(Boolean).join('\n'))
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
