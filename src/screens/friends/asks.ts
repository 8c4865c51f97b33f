import { isMeant } from '@/components/isMeant'
import { words } from '@/language'

/** Asks before something is done with friends, groups or what they sent. */
export const asks = (question: string): Promise<boolean> =>
  isMeant(question, words().Friends.CONFIRM, words().Friends.CANCEL)
