/*
 * Draws a table's items as a scrolling line of buttons. The items come from the state it is given,
 * while the current tool's hooks are read from the dispatcher only when a button is tapped. Each
 * tap runs through the shell, which reports a failure and ignores a repeat while the first is
 * still at work.
 */
import { ScrollView, StyleSheet } from 'react-native'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { Height } from '@/constants/Height'
import { size } from '@/styles'
import type { ToolbarItem } from './FunctionModule'
import type { ToolBarShell, ToolbarState } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** One line of buttons, along the longer side of the toolbar. */
export function HorizontalStrip({ shell, state }: { shell: ToolBarShell; state: ToolbarState }) {
  const across = isAcross(useDevice())
  const edge = Height.TABLE_ROW_HEIGHT_4

  /** The tool's hook hears of the tap before the item does what it is there for. */
  async function press(item: ToolbarItem) {
    // Both calls are optional and awaited in turn: if the hook rejects, the item's own action
    // doesn't run.
    await ToolbarDispatcher.getData().actions?.tableAction?.(item)
    await item.action?.(item)
  }
  // The cast holds only while the state carries table items. Their keys must differ, because the
  // shell also uses them to recognise a repeated tap.
  return (
    <ScrollView horizontal={!across} style={styles.strip}>
      {(state.data as readonly ToolbarItem[]).map((item) => (
        <MTBtn
          key={item.key}
          title={item.title}
          image={item.image}
          whyNot={item.disable}
          textStyle={{ fontSize: size.fontSize.fontSizeXs }}
          onPress={() => void shell.tap(item.key, () => press(item))}
          style={{ width: across ? '100%' : edge, height: edge, backgroundColor: item.background }}
          imageStyle={styles.icon}
        />
      ))}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  strip: { flex: 1, backgroundColor: look.surface },
  icon: { width: 32, height: 32 },
})
