import type { LegendItem } from '@/bridge/EngineBridge'
import { datasetTitle } from './datasetTitle'

/** Longer than any number that means something: the engine's stand-in for "no limit". */
const endless = 12

type LegendName = Pick<LegendItem, 'title' | 'alias'> & { type: number }

/** How the legend names an item. Among those of type 3 are ranges such as "10 <= X < 20". */
export function legendLabel({ type, title, alias }: LegendName): string {
  if (alias !== undefined) return datasetTitle(title, alias)
  const ends = title.replace(/\s<=?\sX\s<\s/, '~').split('~')
  if (type !== 3 || !/\sX\s/.test(title)) return ends.join('~')

  let [from, to] = ends.map((end) =>
    end.trim() === '' || Number.isNaN(Number(end)) ? end : Number(end).toFixed(2),
  )
  if (from?.startsWith('-3') && from.length > endless) from = 'min'
  else if (to?.startsWith('3') && to.length > endless) to = 'max'
  if (Number(from) > Number(to)) [from, to] = [to, from]
  return [from, to].filter((end) => end !== undefined).join('~')
}
