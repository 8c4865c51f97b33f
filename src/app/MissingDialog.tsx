/*
 * Turns the names of missing parts into one message, either a single root cause or a list.
 */
import { Dialog } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { words } from '@/language'
import type { Missing } from './startUp/runSteps'

/** Says what the start couldn't bring. */
export function MissingDialog({ missing, onClose }: { missing: readonly Missing[]; onClose(): void }) {
  const texts = words().Application
  // The Set drops repeats, since two stages of the start may report the same name: A, B, A gives
  // two lines.
  const list = [...new Set(missing)].map((name) => texts[name])
  // Either is the reason for all the rest.
  const reason = missing.find((name) => name === 'NO_STORAGE' || name === 'DEVICE_FULL')
  const text = reason ? texts[reason] : [texts.STARTED_WITHOUT, ...list].join('\n')
  return (
    <Dialog type="modal" backHide defaultVisible onlyOneBtn cancelBtnVisible={false} confirmAction={onClose}>
      <Message text={text} />
    </Dialog>
  )
}
