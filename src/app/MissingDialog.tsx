import { Dialog } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { words } from '@/components/words'
import type { Missing } from './startUp/runSteps'

/** Says what the start couldn't bring. */
export function MissingDialog({ missing, onClose }: { missing: readonly Missing[]; onClose(): void }) {
  const texts = words().Application
  const list = [...new Set(missing)].map((name) => texts[name])
  const text = missing.includes('NO_STORAGE') ? texts.NO_STORAGE : [texts.STARTED_WITHOUT, ...list].join('\n')
  return (
    <Dialog type="modal" backHide defaultVisible onlyOneBtn cancelBtnVisible={false} confirmAction={onClose}>
      <Message text={text} />
    </Dialog>
  )
}
