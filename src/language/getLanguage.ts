import * as EN from './EN'
import type { LanguagePack } from './LanguagePack'

export type LanguageCode = 'CN' | 'EN' | 'TR' | 'JA' | 'FR' | 'AR'

const sources: ReadonlyMap<string, () => Promise<LanguagePack>> = new Map([
  ['CN', () => import('./CN')],
  ['TR', () => import('./TR')],
  ['JA', () => import('./JA')],
  ['FR', () => import('./FR')],
  ['AR', () => import('./AR')],
] satisfies [LanguageCode, () => Promise<LanguagePack>][])

const loaded = new Map<string, LanguagePack>()

/**
 * Makes a language ready for `getLanguage`. Await it before the first page is drawn and before the current
 * language changes. English is always there.
 */
export async function loadLanguage(code: string): Promise<void> {
  const load = sources.get(code)
  if (load && !loaded.has(code)) loaded.set(code, await load())
}

/** The texts of a language, at once. English stands in for unknown codes and for languages not loaded yet. */
export function getLanguage(code?: string): LanguagePack {
  return loaded.get(code ?? '') ?? EN
}
