import { useEffect, useState } from 'react'
import { type LanguageCode, loadLanguage } from '@/language'
import { persistor, store } from '@/store'

/** The chosen language, for a page that shows without the application; nothing until its texts are there. */
export function useKeptLanguage(): LanguageCode | undefined {
  const [language, setLanguage] = useState<LanguageCode>()
  useEffect(() => {
    const load = async () => {
      await persistor.restored
      const code = store.getState().setting.language
      await loadLanguage(code).catch(() => {})
      setLanguage(code)
    }
    void load()
  }, [])
  return language
}
