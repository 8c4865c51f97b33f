import { useEffect, useState } from 'react'
import { Button } from '@/components/Button/Button'
import { getLanguage, type LanguageCode, loadLanguage } from '@/language'
import { locale } from '@/platform/locale'
import type { DeviceClaim } from '@/platform/storage/singleTab'
import { PlainMessage } from './PlainMessage'

/** The settings belong to the other tab, so the browser's language has to do. */
const languages: Record<string, LanguageCode> = { zh: 'CN', tr: 'TR', ja: 'JA', fr: 'FR', ar: 'AR' }

/** Says that another tab works with the data of this device, and offers to go on here. */
export function OtherTab({ device, onTaken }: { device: DeviceClaim; onTaken(): void }) {
  const [language, setLanguage] = useState<LanguageCode>()
  const [isSilent, setSilent] = useState(false)
  useEffect(() => {
    const code = languages[locale.current().slice(0, 2)] ?? 'EN'
    void loadLanguage(code).finally(() => setLanguage(code))
  }, [])
  if (!language) return null

  const { OTHER_TAB, ONE_TAB_ONLY, OTHER_TAB_SILENT, CONTINUE_HERE } = getLanguage(language).Application
  const takeOver = async () => ((await device.takeOver()) ? onTaken() : setSilent(true))
  return (
    <PlainMessage title={OTHER_TAB} text={isSilent ? OTHER_TAB_SILENT : ONE_TAB_ONLY}>
      <Button title={CONTINUE_HERE} onPress={takeOver} />
    </PlainMessage>
  )
}
