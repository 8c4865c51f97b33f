/*
 * Shows the content of the current tool in a box that can fold. A `customView` in the state comes
 * first, then the component listed for the container type, then the table. `Colors` and `Choices`
 * fit general components to the tool: they turn what was chosen into the form that the tool's
 * hooks take, and call those hooks inside `shell.tap`.
 */
import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Picker } from '@/components'
import { glide, wantsCalm } from '@/components/glide'
import { isAcross, useDevice } from '@/components/useDevice'
import type { ToolbarType } from '@/constants/ToolbarType'
import { store } from '@/store'
import { ColorTable } from './ColorTable'
import type { ChosenColor, ColorItem, PickerItem } from './FunctionModule'
import { HorizontalStrip } from './HorizontalStrip'
import { ToolList } from './list/ToolList'
import { SymbolList } from './symbols/SymbolList'
import { SymbolTabs } from './symbols/SymbolTabs'
import type { ToolBarShell, ToolbarState } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'
import { ToolbarTableList } from './ToolbarTableList'
import { useChosen } from './useChosen'

export interface ContentProps {
  shell: ToolBarShell
  state: ToolbarState
}

/** What the box shows for each kind of container. Any other kind is a table. */
const contents: Partial<Record<ToolbarType, (props: ContentProps) => ReactNode>> = {
  tabs: SymbolTabs,
  symbol: SymbolList,
  list: ToolList,
  selectableList: ToolList,
  horizontalTable: HorizontalStrip,
  colorTable: Colors,
  picker: Choices,
}

/**
 * Looked up at each use, because `setData` replaces the whole object when another tool becomes the
 * current one. Without hooks the empty object turns the optional calls below into nothing.
 */
const hooks = () => ToolbarDispatcher.getData().actions ?? {}

function Colors({ shell, state }: ContentProps) {
  const [present, setPresent] = useChosen(state.type)
  // The hooks run one after the other, and the mark moves last: if one of them fails, the old
  // color stays marked.
  async function choose(item: ColorItem) {
    const own = typeof item === 'string' ? { key: item } : item
    const layerName = store.getState().layers.currentLayer.name ?? ''
    // `own` comes last, so an item's own `type` or `layerName` would win. The bare item 'red' on
    // the layer 'Roads' gives the state's type, 'Roads' and the key 'red'.
    const chosen: ChosenColor = { type: state.type, layerName, ...own }
    await hooks().tableAction?.(chosen)
    await hooks().colorAction?.(chosen)
    setPresent(own.key)
  }
  return (
    <ColorTable
      data={state.data as readonly ColorItem[]}
      chosen={present === null ? 'NULL' : String(present)}
      itemAction={(item) => void shell.tap('color', () => choose(item))}
    />
  )
}

function Choices({ shell, state }: ContentProps) {
  return (
    <Picker
      popData={state.data as readonly PickerItem[]}
      viewableItems={3}
      confirm={(choices) => {
        // Wheels without a choice are left out and the rest move up: a, nothing, b becomes a, b.
        const keys = choices.flatMap((choice) => (choice ? [choice.key] : []))
        void shell.tap('picker', () => hooks().pickerConfirm?.({ selectKey: keys, selectName: keys }))
      }}
      cancel={() => void shell.tap('picker', () => hooks().pickerCancel?.())}
    />
  )
}

/** The box above the buttons. It glides to the size that its content needs, or folds. */
export function ToolbarContentView({ shell, state }: ContentProps) {
  const across = isAcross(useDevice())
  const { boxHeight, containerType, customView, animationTime } = state
  // Across, the box grows sideways, and `boxHeight` and `state.height` are then widths.
  const side = across ? 'width' : 'height'
  const Content = contents[containerType] ?? ToolbarTableList
  // Folded, the box has the size 0 and is inert, but its content stays mounted. The inner view
  // keeps at least `state.height`, so with a `boxHeight` of 0 and a height of 200 the content is
  // cut off while the box glides, not squeezed. The duration has to follow `glide(side)` to
  // replace its own.
  return (
    <View
      inert={boxHeight === 0}
      style={[
        styles.box,
        glide(side),
        !wantsCalm() && { transitionDuration: `${animationTime}ms` },
        { [side]: boxHeight },
      ]}
    >
      <View style={[across ? styles.across : styles.upright, { [side]: Math.max(boxHeight, state.height) }]}>
        {customView ? customView() : <Content shell={shell} state={state} />}
      </View>
    </View>
  )
}

/**
 * Without `overflow: 'hidden'` the inner view would stick out of a box that is smaller than it.
 */
const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  upright: { width: '100%' },
  across: { height: '100%' },
})
