import { words } from '@/language'
import { userName } from './toolbar/tools/start/account'

/**
 * What the marks in a datasource are called: those that came with somebody's map stand beside the user's own. Nothing
 * where the datasource holds no marks.
 */
export function marksTitle(alias: string, title = words().Map_Layer.PLOTS): string | undefined {
  const marks = /^Label_(.*)#(?:[_#](\d+))?$/.exec(alias)
  if (!marks) return undefined
  const [, owner, number] = marks
  const received = [owner === userName() ? undefined : owner, number].filter(Boolean).join(' ')
  return received ? `${title} (${received})` : title
}
