import { StyleSheet } from 'react-native'
import { ColorBtn, MTBtn, TableList } from '@/components'
import { isAcross, useDevice } from '@/components/useDevice'
import { widestWord } from '@/components/widestWord'
import { letters } from '@/platform/letters'
import { size } from '@/styles'
import type { ToolbarItem } from './FunctionModule'
import type { ToolBarShell, ToolbarState } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'

interface Props {
  shell: ToolBarShell
  state: ToolbarState
}

/** A tool's items as buttons, in rows and columns. */
export function ToolbarTableList({ shell, state }: Props) {
  const { containerType, column, row } = state
  const device = useDevice()
  const across = isAcross(device)
  // "Measurement" fits into a quarter of a narrow phone.
  const narrowest = Math.min(device.width, device.height) / (across || column !== 3 ? 4 : 3)
  const data = state.data as readonly ToolbarItem[]
  const widest = across ? 0 : widestWord(data.map(({ title = '' }) => title))
  const fontSize = Math.min(size.fontSize.fontSizeXs, narrowest / Math.max(7.5, widest))
  const isColors = containerType !== 'table' && containerType !== 'scrollTable'

  /** The tool's hook takes the tap; without one, the item does what it is there for. */
  function press(item: ToolbarItem) {
    const { tableAction } = ToolbarDispatcher.getData().actions ?? {}
    void shell.tap(item.key, () => (tableAction ? tableAction(item) : item.action?.(item)))
  }
  return (
    <TableList
      data={data}
      column={column > 0 ? column : 4}
      numberOfRows={row > 0 ? row : 1}
      lineSeparator={0}
      type={containerType === 'table' ? 'table' : 'scrollTable'}
      style={[styles.table, across && styles.together]}
      renderCell={({ item }) =>
        isColors ? (
          <ColorBtn background={item.background} numColumns={column} onPress={() => press(item)} />
        ) : (
          <MTBtn
            title={item.title}
            image={item.image}
            whyNot={item.disable}
            selected={item.selected}
            textStyle={{ fontSize }}
            onPress={() => press(item)}
            style={[
              styles.cell,
              // Beside a title of two lines the other pictures stay in their row.
              column !== 1 && styles.fromTop,
              {
                backgroundColor: item.background,
                height: across ? Math.min(112, device.height / row) : 30 + letters(34),
              },
            ]}
            imageStyle={styles.icon}
          />
        )
      }
    />
  )
}

const styles = StyleSheet.create({
  table: { height: '100%' },
  together: { justifyContent: 'center' },
  cell: { width: '100%' },
  fromTop: { justifyContent: 'flex-start' },
  icon: { width: 32, height: 32 },
})
