/*
 * Offers four transformation modes in a ChoicePanel and passes the tapped one on as a title with
 * its mode. The caller owns `panel` and raises the list through it; ChoicePanel hides it again.
 */
import type { RefObject } from 'react'
import { TransformationMode } from '@/bridge/EngineBridge'
import type { PopViewHandle } from '@/components'
import { words } from '@/language'
import type { ArithmeticMode } from './arithmeticModes'
import { ChoicePanel } from './ChoicePanel'

interface ArithmeticModeListProps {
  panel: RefObject<PopViewHandle | null>
  /**
   * May be left out: an empty function then stands in, as ChoicePanel calls its handler on every
   * tap.
   */
  onChoose?: (mode: ArithmeticMode) => void
}

/** The ways in which control points move data, by their short names. It rises when `panel` is shown. */
export function ArithmeticModeList({ panel, onChoose = () => {} }: ArithmeticModeListProps) {
  const { Analyst_Labels } = words()
  const { LINE, QUADRATIC, RECTANGLE, OFFSET } = TransformationMode
  // Built on each render, so the labels follow the current language.
  const modes: ArithmeticMode[] = [
    { title: Analyst_Labels.REGISTRATION_LINE_, arithmeticMode: LINE },
    { title: Analyst_Labels.REGISTRATION_QUADRATIC_, arithmeticMode: QUADRATIC },
    { title: Analyst_Labels.REGISTRATION_RECTANGLE_, arithmeticMode: RECTANGLE },
    { title: Analyst_Labels.REGISTRATION_OFFSET_, arithmeticMode: OFFSET },
  ]
  return (
    <ChoicePanel
      panel={panel}
      title={Analyst_Labels.REGISTRATION_ARITHMETIC}
      items={modes}
      onChoose={onChoose}
    />
  )
}
