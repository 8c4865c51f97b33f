import { useEffect, useState } from 'react'
import { Button } from '@/components'
import { getLanguage, type LanguageCode, loadLanguage } from '@/language'
import { persistor, store } from '@/store'
import { PlainMessage } from './PlainMessage'
import { Restoring } from './Restoring'

/** Says that another tab works with the data of this device, and offers to go on here. */
export function OtherTab({ takeOver }: { takeOver(): Promise<boolean> }) {
  const [language, setLanguage] = useState<LanguageCode>()
  const [isSilent, setSilent] = useState(false)
  useEffect(() => {
    const load = async () => {
      await persistor.restored
      const code = store.getState().setting.language
      await loadLanguage(code).catch(() => {})
      setLanguage(code)
    }
    void load()
  }, [])
  if (!language) return <Restoring />

  const { OTHER_TAB, ONE_TAB_ONLY, OTHER_TAB_SILENT, CONTINUE_HERE } = getLanguage(language).Application
  // The settings may have changed in the other tab since this one has read them, so this one begins anew.
  const goOn = async () => ((await takeOver()) ? location.reload() : setSilent(true))
  return (
    <PlainMessage title={OTHER_TAB} text={isSilent ? OTHER_TAB_SILENT : ONE_TAB_ONLY}>
      <Button title={CONTINUE_HERE} onPress={goOn} />
    </PlainMessage>
  )
}
