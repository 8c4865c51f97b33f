/*
 * Shows the colour modes as choices and keeps the chosen one in its own state. A tap finds the
 * mode by its title and runs its action; the mark moves only when that action answers with
 * something truthy.
 */
import { useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { ChoiceList } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { colorMode } from '@/store/settingMenus'

/** The map's colour modes. A tap shows the map in that mode at once. */
export function ColorModeList({ present = '' }: { present?: string }) {
  // `present` counts only at the first drawing. A later change of it does not move the mark.
  const [chosen, choose] = useState(present)
  const modes = colorMode()
  async function show(title: string) {
    if (await modes.find(({ value }) => value === title)?.action()) choose(title)
  }
  return (
    <ScrollView style={styles.list}>
      <ChoiceList
        title={words().Map_Settings.COLOR_MODE}
        choices={modes.map(({ value }) => ({ key: value, title: value }))}
        chosen={chosen}
        onChoose={(title) => void show(title)}
      />
    </ScrollView>
  )
}

const styles = StyleSheet.create({ list: { flex: 1, backgroundColor: look.surface } })
