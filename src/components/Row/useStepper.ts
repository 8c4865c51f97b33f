import { useState } from 'react'
import { canStep, type Direction, type Steps, stepped } from './stepping'

export interface StepperProps extends Steps {
  /** The owner's number, passed back after every report. With the empty text the stepper keeps its own. */
  value?: number | string
  defaultValue?: number | string
  disable?: boolean
  /** Called with the shown number after every press, also at a limit. */
  getValue?: (value: number) => void
}

export function useStepper({
  value = '',
  defaultValue = 2,
  disable = false,
  getValue,
  ...steps
}: StepperProps) {
  const [shown, setShown] = useState(value === '' ? defaultValue : value)
  if (value !== '' && value !== shown) setShown(value)

  const may = (direction: Direction) => !disable && shown !== '' && canStep(Number(shown), direction, steps)
  function press(direction: Direction) {
    if (disable || shown === '') return
    const next = stepped(Number(shown), direction, steps)
    setShown(next)
    getValue?.(next)
  }
  return { shown, setShown, may, press }
}
