/*
 * Lists the transformation modes with their titles and tells whether a number of control point
 * pairs suits a mode.
 */
import { type TransformationKind, TransformationMode } from '@/bridge/EngineBridge'
import { words } from '@/language'

export interface ArithmeticMode {
  title: string
  arithmeticMode: TransformationKind
}

const { LINE, QUADRATIC, RECTANGLE, OFFSET } = TransformationMode

/**
 * Titles are looked up at each call, so they follow the language in use then.
 */
export function arithmeticModes(): ArithmeticMode[] {
  const { Analyst_Labels } = words()
  return [
    { title: Analyst_Labels.REGISTRATION_LINE, arithmeticMode: LINE },
    { title: Analyst_Labels.REGISTRATION_QUADRATIC, arithmeticMode: QUADRATIC },
    { title: Analyst_Labels.REGISTRATION_RECTANGLE, arithmeticMode: RECTANGLE },
    { title: Analyst_Labels.REGISTRATION_OFFSET, arithmeticMode: OFFSET },
  ]
}

/** What is said when so many pairs don't suit the mode; empty when they do. */
export function whyNotSoMany(mode: TransformationKind, count: number): string {
  const { Analyst_Prompt } = words()
  // LINE and QUADRATIC set a minimum, RECTANGLE and OFFSET an exact number: five pairs suit LINE,
  // but two are already too many for OFFSET.
  const rules = {
    [LINE]: { isMet: count >= 4, text: Analyst_Prompt.REGISTRATION_LINE_POINTS },
    [QUADRATIC]: { isMet: count >= 7, text: Analyst_Prompt.REGISTRATION_QUADRATIC_POINTS },
    [RECTANGLE]: { isMet: count === 2, text: Analyst_Prompt.REGISTRATION_RECTANGLE_POINTS },
    [OFFSET]: { isMet: count === 1, text: Analyst_Prompt.REGISTRATION_OFFSET_POINTS },
  }
  return rules[mode].isMet ? '' : rules[mode].text
}
