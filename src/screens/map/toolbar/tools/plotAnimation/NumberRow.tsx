/*
 * Puts a number counter into a titled setting row; the value stays with the caller, which gets
 * every change through `onChange` and may leave out the step and the upper limit.
 */
import { NumberCounter } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'

interface NumberRowProps {
  title: string
  value: number | string
  step?: number
  most?: number
  onChange(value: number | string): void
}

/** A number from 0 on, to step and to type. */
export const NumberRow = ({ title, value, step, most, onChange }: NumberRowProps) => (
  <SettingRow
    title={title}
    right={
      <NumberCounter
        type="input"
        aria-label={title}
        value={value}
        minValue={0}
        maxValue={most}
        commonDifference={step}
        getValue={onChange}
      />
    }
  />
)
