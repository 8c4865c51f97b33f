import { Switch } from 'react-native'
import { color } from '@/styles'
import { SettingRow } from './SettingRow'

export interface SwitchRowProps {
  title: string
  value: boolean
  onChange: (value: boolean) => unknown
}

/** A line of a list of settings that is on or off. */
export const SwitchRow = ({ title, value, onChange }: SwitchRowProps) => (
  <SettingRow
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
)
