import type { LanguageCode } from '@/language'

/** Each language by its own name. */
export const languages: readonly { key: LanguageCode; title: string }[] = [
  { key: 'CN', title: '中文' },
  { key: 'EN', title: 'English' },
  { key: 'FR', title: 'Français' },
  { key: 'TR', title: 'Türkçe' },
  { key: 'AR', title: 'العربية' },
  { key: 'JA', title: '日本語' },
]
