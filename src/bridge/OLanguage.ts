/*
 * Hands a language code straight to the engine's language service.
 */
import { native } from './registry'

export const OLanguage = {
  setLanguage: (code: string) => native('OLanguage').setLanguage(code),
}
