import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { AnalystItem, type AnalystItemProps } from './AnalystItem'

interface Props extends Pick<AnalystItemProps, 'title' | 'numberRange' | 'radioStatus' | 'onRadioPress'> {
  value?: string | number
  /** Gets each text that is typed, and at the end of the editing what became of it. */
  onChange: (text: string) => void
}

/** A number of an analysis form, to be typed. */
export const NumberItem = ({ onChange, ...row }: Props) => (
  <AnalystItem
    {...row}
    rightType="input"
    keyboardType={numberKeyboard}
    autoCheckNumber
    onChangeText={onChange}
    onBlur={onChange}
  />
)
