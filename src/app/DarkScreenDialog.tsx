/*
 * Waits for the signal that the screen is needed, and shows a modal if this device can go dark and
 * no record says that the user was told. Closing it hides it at once and then writes the record.
 */
import { useEffect, useState } from 'react'
import { Dialog } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { words } from '@/language'
import { canGoDark, onScreenNeeded } from '@/platform/screenLock'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'

const records = browserKeyValueStore('state')
const told = 'told of the dark screen'

/** Says once, to whoever sets out with a device that turns its screen off on the way, how to prevent that. */
export function DarkScreenDialog() {
  const [isNews, setNews] = useState(false)
  useEffect(() => {
    const tell = async () => setNews(!(await records.get(told).catch(() => false)))
    // The result of onScreenNeeded goes back to React as the effect's cleanup. canGoDark is asked
    // at each signal, not once at mount.
    return onScreenNeeded(() => canGoDark() && void tell())
  }, [])

  if (!isNews) return null
  const close = () => {
    setNews(false)
    records.set(told, true).catch((error) => console.warn(String(error)))
  }
  const { SCREEN_GOES_DARK, CLOSE } = words().Application
  return (
    <Dialog
      type="modal"
      defaultVisible
      onlyOneBtn
      cancelBtnVisible={false}
      aria-label={SCREEN_GOES_DARK}
      confirmBtnTitle={CLOSE}
      confirmAction={close}
    >
      <Message text={SCREEN_GOES_DARK} />
    </Dialog>
  )
}
