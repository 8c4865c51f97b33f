import { type ImageSourcePropType, Switch } from 'react-native'
import { color } from '@/styles'
import { SettingRow } from './SettingRow'

export interface SwitchRowProps {
  icon?: ImageSourcePropType
  title: string
  value: boolean
  onChange: (value: boolean) => unknown
}

/** A line of a list of settings that is on or off. A tap anywhere on it turns the switch. */
export const SwitchRow = ({ icon, title, value, onChange }: SwitchRowProps) => (
  <label style={{ display: 'contents' }}>
    <SettingRow
      icon={icon}
      title={title}
      right={
        <Switch
          aria-label={title}
          value={value}
          onValueChange={(next) => void onChange(next)}
          trackColor={{ false: color.bgG, true: color.switch }}
          thumbColor={color.white}
        />
      }
    />
  </label>
)
