/*
 * Draws the rows of a settings page and links each one to its Setting. `list` holds the values
 * shown and `settings` says what a row does; the two are matched by index. Item picks a switch, an
 * editable row or a plain row by the icon type. A change goes to the Setting first and reaches the
 * list through `show` only after that.
 */
import { ScrollView, StyleSheet, View } from 'react-native'
import { EmptyView } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { words } from '@/language'
import type { SettingRow as Row } from '@/store/settingMenus'
import { color } from '@/styles'
import { checkColor } from '@/utils/dataUtil'
import { attempt } from './attempt'
import { EditableRow } from './EditableRow'
import type { Setting, SettingsList } from './Setting'

/** The rows of a settings page. Each change takes effect at once. */
export function SettingList({ list, settings }: { list: SettingsList; settings: readonly Setting[] }) {
  // While the rows are still undefined the page stays blank; the empty view is for a list that was
  // read and has none.
  const { rows } = list
  if (rows?.length === 0) return <EmptyView />
  return (
    <ScrollView keyboardShouldPersistTaps="handled">
      {rows?.map((row, index) => (
        <Item key={row.title} list={list} row={row} setting={settings[index] ?? {}} index={index} />
      ))}
    </ScrollView>
  )
}

interface ItemProps {
  list: SettingsList
  row: Row
  setting: Setting
  index: number
}

function Item({ list, row, setting, index }: ItemProps) {
  const { title, iconType } = row
  const value = String(row.value ?? '')

  if (iconType === 'switch') {
    const turn = (on: boolean) =>
      attempt(async () => {
        // Awaited before `show`, so when it throws, the switch keeps its old position.
        await setting.turn?.(on, list)
        list.show(index, on)
      })
    return <SwitchRow title={title} value={row.value === true} onChange={turn} />
  }

  if (iconType === 'input' || iconType === 'doubleInput') {
    async function enter(texts: readonly string[]) {
      const next = await attempt(() => setting.enter?.(texts, list, index))
      // Only undefined counts as refused, and false tells EditableRow to leave its fields open
      // with the typed text.
      if (next === undefined) return false
      list.show(index, next)
      return true
    }
    return <EditableRow title={title} value={value} fields={setting.fields} onEnd={enter} />
  }

  // A value that is a colour is drawn as a swatch in place of its text.
  const isColor = checkColor(value)
  const { OFF, DYNAMIC_PROJECTION } = words().Map_Settings
  const { SWITCH_ON_FIRST } = words().Application
  // An arrow row whose value is the word for "off" gets a reason why it can't be opened, naming
  // the switch to turn on first.
  return (
    <SettingRow
      title={title}
      value={isColor || value === '' ? undefined : value}
      right={isColor && <View style={[styles.color, { backgroundColor: value }]} />}
      withArrow={iconType === 'arrow'}
      whyNot={iconType === 'arrow' && value === OFF ? `${SWITCH_ON_FIRST} ${DYNAMIC_PROJECTION}` : undefined}
      onPress={setting.press && (() => void attempt(() => setting.press?.(list, title)))}
    />
  )
}

const styles = StyleSheet.create({
  color: { width: 56, height: 28, borderWidth: 1, borderRadius: 4, borderColor: color.gray },
})
