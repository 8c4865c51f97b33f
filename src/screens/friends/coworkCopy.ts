import { words } from '@/language'

/** Tells how those who work on a map together come by it: each opens a map of their own. */
export const coworkCopy = (): string => `${words().Application.COWORK_NEEDS_COPY} ⊕ › ${words().Friends.MAP}`
