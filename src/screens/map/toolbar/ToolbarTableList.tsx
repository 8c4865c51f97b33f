import { StyleSheet } from 'react-native'
import { ColorBtn, MTBtn, TableList } from '@/components'
import { isAcross, useDevice } from '@/components/useDevice'
import { widestWord } from '@/components/widestWord'
import { letters } from '@/platform/letters'
import { size } from '@/styles'
import type { ToolbarItem } from './FunctionModule'
import type { ToolBarShell, ToolbarState } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** Around the buttons while the device lies across. */
const edge = 10

interface Props {
  shell: ToolBarShell
  state: ToolbarState
}

/** A tool's items as buttons, in rows and columns. */
export function ToolbarTableList({ shell, state }: Props) {
  const { containerType, row } = state
  const column = state.column > 0 ? state.column : 4
  const device = useDevice()
  const across = isAcross(device)
  const data = state.data as readonly ToolbarItem[]
  const widest = widestWord(data.map(({ title = '' }) => title))
  // Across, the height of the box is its width. "Measurement" fits into a quarter of a narrow phone.
  const fitting = across
    ? (state.height / column - edge) / widest
    : Math.min(device.width, device.height) / (column === 3 ? 3 : 4) / Math.max(7.5, widest)
  const fontSize = Math.min(size.fontSize.fontSizeXs, fitting)
  const usualHeight = 30 + letters(34)
  const height = across ? Math.min(112, (device.height - 2 * edge) / row) : usualHeight
  const isColors = containerType !== 'table' && containerType !== 'scrollTable'

  /** The tool's hook takes the tap; without one, the item does what it is there for. */
  function press(item: ToolbarItem) {
    const { tableAction } = ToolbarDispatcher.getData().actions ?? {}
    void shell.tap(item.key, () => (tableAction ? tableAction(item) : item.action?.(item)))
  }
  return (
    <TableList
      data={data}
      column={column}
      numberOfRows={row > 0 ? row : 1}
      lineSeparator={0}
      type={containerType === 'table' ? 'table' : 'scrollTable'}
      style={[styles.table, across && styles.across]}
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
              column !== 1 && {
                justifyContent: 'flex-start',
                paddingTop: Math.max(0, (height - usualHeight) / 2),
              },
              { height, paddingHorizontal: across ? edge / 2 : 0, backgroundColor: item.background },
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
  across: { justifyContent: 'center', paddingVertical: edge },
  cell: { width: '100%' },
  icon: { width: 32, height: 32 },
})
