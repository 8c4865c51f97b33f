import { type ImageSourcePropType, Switch, View } from 'react-native'
import { color } from '@/styles'
import { SettingRow, type SettingRowProps } from './SettingRow'

export interface SwitchRowProps extends Pick<SettingRowProps, 'style' | 'whyNot'> {
  icon?: ImageSourcePropType
  title: string
  value: boolean
  /** It stays as it is, without a word. */
  disabled?: boolean
  onChange: (value: boolean) => unknown
}

/** A line of a list of settings that is on or off. A tap anywhere on it turns the switch. */
export function SwitchRow({ title, value, disabled = false, onChange, ...row }: SwitchRowProps) {
  const isIdle = disabled || row.whyNot !== undefined
  const turn = (
    <Switch
      aria-label={title}
      value={value}
      disabled={isIdle}
      onValueChange={(next) => void onChange(next)}
      trackColor={{ false: color.bgG, true: color.switch }}
      thumbColor={color.white}
      style={isIdle && { opacity: 0.4 }}
    />
  )
  if (row.whyNot !== undefined)
    return <SettingRow {...row} title={title} onPress={() => {}} right={<View inert>{turn}</View>} />
  return (
    <label style={{ display: 'contents' }}>
      <SettingRow {...row} title={title} right={turn} />
    </label>
  )
}
