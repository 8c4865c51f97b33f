export interface Steps {
  /** The empty text is no limit. */
  minValue?: number | string
  maxValue?: number | string
  commonDifference?: number
  /** Above 1 it multiplies and divides in place of the difference. */
  times?: number
}

export type Direction = -1 | 1

/** Whether one more step is possible. */
export function canStep(value: number, direction: Direction, { minValue = '', maxValue = '' }: Steps) {
  if (direction < 0) return minValue === '' || value > Number(minValue)
  return maxValue === '' || value < Number(maxValue)
}

/** The number one step on, stopped at the limit. It has the decimals of the difference, none of the computer's. */
export function stepped(value: number, direction: Direction, steps: Steps): number {
  if (!canStep(value, direction, steps)) return value
  const { times = 1, commonDifference = 1 } = steps
  const factor = direction > 0 ? times : 1 / times
  const next = times > 1 ? value * factor : value + direction * commonDifference
  const decimals = String(commonDifference).split('.')[1]?.length
  const clean = Number(decimals ? next.toFixed(decimals) : next.toPrecision(12))
  const limit = (direction > 0 ? steps.maxValue : steps.minValue) ?? ''
  if (limit === '') return clean
  return direction > 0 ? Math.min(clean, Number(limit)) : Math.max(clean, Number(limit))
}

/** What was typed, and which number within the limits it stands for. */
export interface TypedNumber {
  text: string
  taken: number | string
}

/** The 2 of 25 may lie below the least number: only what more digits can't mend is put right while somebody types. */
export function withinLimits(typed: string, { minValue = '', maxValue = '' }: Steps): TypedNumber {
  const number = Number(typed)
  if (typed !== '' && maxValue !== '' && number > Number(maxValue))
    return { text: number > 0 ? String(maxValue) : typed, taken: maxValue }
  if (typed !== '' && minValue !== '' && number < Number(minValue))
    return { text: number < 0 ? String(minValue) : typed, taken: minValue }
  return { text: typed, taken: typed }
}
