import { useState } from 'react'
import { Button } from '@/components'
import { getLanguage } from '@/language'
import { PlainMessage } from './PlainMessage'
import { Restoring } from './Restoring'
import { useKeptLanguage } from './useKeptLanguage'

/** Says that another tab works with the data of this device, and offers to go on here. */
export function OtherTab({ takeOver }: { takeOver(): Promise<boolean> }) {
  const language = useKeptLanguage()
  const [isSilent, setSilent] = useState(false)
  if (!language) return <Restoring />

  const { OTHER_TAB, ONE_TAB_ONLY, OTHER_TAB_SILENT, CONTINUE_HERE } = getLanguage(language).Application
  // The settings may have changed in the other tab since this one has read them, so this one begins anew. That is no reload:
  // while the other tab is just loading its last page, the service worker would take this one for the only one, and hand over
  // to a new version under both.
  const beginAnew = () => location.replace(location.pathname + location.search)
  const goOn = async () => ((await takeOver()) ? beginAnew() : setSilent(true))
  return (
    <PlainMessage title={OTHER_TAB} text={isSilent ? OTHER_TAB_SILENT : ONE_TAB_ONLY}>
      <Button title={CONTINUE_HERE} onPress={goOn} />
    </PlainMessage>
  )
}
