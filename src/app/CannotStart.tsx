import { useEffect, useState } from 'react'
import { getLanguage, loadLanguage } from '@/language'
import { locale } from '@/platform/locale'
import { languageFor } from '@/store'
import { PlainMessage } from './PlainMessage'

interface Props {
  reason: 'NO_STORAGE' | 'INSECURE_ADDRESS' | 'STORAGE_SILENT'
}

/** Stands in place of the application, in the device's language: the one that was chosen can't be read. */
export function CannotStart({ reason }: Props) {
  const [isReady, setReady] = useState(false)
  const language = languageFor(locale.current())
  useEffect(() => {
    const show = () => setReady(true)
    loadLanguage(language).then(show, show)
  }, [language])
  return isReady && <PlainMessage title="Quorvi" text={getLanguage(language).Application[reason]} />
}
