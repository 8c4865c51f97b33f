import { checkColor, colorHex, colorRgba, type Rgb } from '@/utils/dataUtil'
import { withPlainDigits } from '../Input/typedNumber'

export type Channel = keyof Rgb | 'a'

/** What the fields of the colour page show. */
export interface Choice {
  /** The hexadecimal field; on the way to a colour it may hold anything. */
  text: string
  /** The last whole colour, in the pickers and the channel fields. */
  complete: string
  /** Shown beside the channels. No colour text has room for it. */
  alpha: number
}

export const chosen = (text: string): Choice => ({ text, complete: text, alpha: 1 })

/** The channels of the last whole colour; none when the page was opened with something else. */
export function channelsOf({ complete, alpha }: Choice): Record<Channel, number> | undefined {
  const channels = colorRgba(complete, alpha)
  return typeof channels === 'string' ? undefined : channels
}

export function typedHex(choice: Choice, typed: string): Choice {
  if (checkColor(typed)) return chosen(typed)
  if (typed.length > 1 && !/[\da-f]$/i.test(typed)) return choice
  return { ...choice, text: typed || '#', alpha: 1 }
}

export function typedChannel(choice: Choice, channel: Channel, typed: string): Choice {
  const channels = channelsOf(choice)
  const value = typed === '' ? 0 : Number.parseInt(withPlainDigits(typed), 10)
  if (!channels || !(value >= 0 && value <= 255)) return choice
  const next = { ...channels, [channel]: value }
  const text = colorHex(next)
  return { text, complete: text, alpha: next.a }
}

/** What the page hands over: never a colour that is half typed. */
export const result = ({ text, complete }: Choice) => (checkColor(text) ? text : complete)
