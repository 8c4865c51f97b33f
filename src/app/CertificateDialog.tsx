/*
 * Shows a modal while the installation reports the fault 'untrusted', the certificate has not
 * ended and no record says that the user was told. Either button hides it and writes that record;
 * the confirming one then opens the help page.
 */
import { useEffect, useState, useSyncExternalStore } from 'react'
import { Dialog } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { words } from '@/language'
import { certificateEnd } from '@/platform/certificateEnd'
import { installation } from '@/platform/installation'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { NavigationService } from '@/utils/navigation/NavigationService'

const records = browserKeyValueStore('state')
/**
 * The key of the record. DarkScreenDialog names the same store, so the two keys must differ.
 */
const told = 'told of the certificate'

/** Says once what keeps the application off this device, before somebody relies on it in the field. */
export function CertificateDialog() {
  const isUntrusted = useSyncExternalStore(
    installation.onChange,
    () => installation.current().fault === 'untrusted',
  )
  const [isNews, setNews] = useState(false)
  useEffect(() => {
    // A failed read counts as not told: the message may come twice rather than not at all.
    const tell = async () => setNews(!(await records.get(told).catch(() => false)))
    if (isUntrusted) void tell()
  }, [isUntrusted])

  // Once it has ended, nobody has to install it.
  if (!isNews || certificateEnd.current() <= Date.now()) return null
  const close = () => {
    setNews(false)
    records.set(told, true).catch((error) => console.warn(String(error)))
  }
  const { TRUST_CERTIFICATE, CLOSE } = words().Application
  return (
    <Dialog
      type="modal"
      defaultVisible
      aria-label={TRUST_CERTIFICATE}
      cancelBtnTitle={CLOSE}
      cancelAction={close}
      confirmBtnTitle={words().Profile.HELP_MANUAL}
      confirmAction={() => {
        close()
        NavigationService.navigate('Protocol', { type: 'userHelp' })
      }}
    >
      <Message text={TRUST_CERTIFICATE} />
    </Dialog>
  )
}
