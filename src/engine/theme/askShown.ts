import type { VectorLayer } from '../document/types'
import { shownCondition } from './shownCondition'

/**
 * Asks for those of a layer's objects that can be seen: they meet its condition, and no theme hides their class. Where the
 * theme's field has gone, all are shown.
 */
export function askShown<T>(
  { filter, theme }: Pick<VectorLayer, 'filter' | 'theme'>,
  ask: (filter: string) => Promise<T>,
): Promise<T> {
  const condition = shownCondition(theme)
  if (!condition) return ask(filter)
  return ask(filter ? `(${filter}) and (${condition})` : condition).catch(() => ask(filter))
}
