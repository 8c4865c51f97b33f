import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'

/** A name as lists show it. One of nothing but blanks would leave its row empty, and nobody would find it. */
export const shownName = (name: string): string =>
  name && !withoutBlanks(name) ? words().Application.NAMELESS : name
