/*
 * Holds three pieces of a map screen: a scrolling row of tool buttons, an empty tab and a readout
 * for measurements. Buttons with a kind flip one flag that belongs to the whole module and pass
 * the new state to the owner through `POP_List`. The readout learns through its ref whether to
 * show a length or an area.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { ScrollView, StyleSheet, Text, View, type ViewProps } from 'react-native'
import { getThemeAssets, getToolAssets, type Picture } from '@/assets'
import { MTBtn } from '@/components/Button/MTBtn'
import { look } from '@/components/look'
import { words } from '@/language'

/** All of these rows open and close the same pop-up. */
let isShown = false

/** What can be done with a map. */
export function MapTools({ POP_List }: { POP_List?(isShown: boolean, kind: string): void }) {
  const { list, collection, edit, tools } = getToolAssets()
  const { analysis_analyst } = getThemeAssets().analyst
  const { Map_Main_Menu, Workspace_Pages, Workspace_Tools } = words()
  // The titles also serve as keys, so no two may be the same in any language.
  const buttons: [title: string, image: Picture, kind?: string][] = [
    [Workspace_Pages.NEW_LAYER, list.add, 'add_layer'],
    [Workspace_Pages.DATA_COLLECTION, collection.start],
    [Workspace_Tools.DATA_EDITING, edit.editNodes],
    [Workspace_Tools.MAP_MANAGEMENT, list.map],
    [Workspace_Pages.DATA_MANAGEMENT, list.datasource],
    [Workspace_Tools.DATA_ANALYSIS, analysis_analyst, 'analyst'],
    [Map_Main_Menu.TOOLS, tools.length, 'tools'],
  ]
  /** Some open a pop-up of their kind. */
  function press(kind?: string) {
    // Leaves before the flag is flipped, so that a button without a kind doesn't upset the state
    // of the pop-up.
    if (!kind) return
    // Flipped whatever the kind: if 'add_layer' has sent true, a press on 'tools' sends false with
    // the kind 'tools'. The flag lies outside the component, so it outlasts unmounting, and
    // changing it draws nothing anew.
    isShown = !isShown
    POP_List?.(isShown, kind)
  }
  return (
    <ScrollView horizontal style={styles.ground} contentContainerStyle={styles.row}>
      {buttons.map(([title, image, kind]) => (
        <MTBtn key={title} title={title} image={image} onPress={() => press(kind)} />
      ))}
    </ScrollView>
  )
}

export const LayerManagerTab = () => <View style={styles.tab} />

interface MeasureProps extends ViewProps {
  /** `_showtext` says whether the result is an area. */
  ref?: Ref<{ _showtext(isArea: boolean): void }>
  /**
   * Taken as metres or square metres without conversion. 12.346 shows as 12.35, and 12.5 stays
   * 12.5 with no zero added.
   */
  result: number
}

/** What was measured, to the centimetre. */
export function PopMeasureBar({ ref, result, ...box }: MeasureProps) {
  // A length until the ref says otherwise; the choice then holds for later results too.
  const [isArea, setArea] = useState(false)
  useImperativeHandle(ref, () => ({ _showtext: setArea }))
  return (
    <View style={styles.measured} {...box}>
      <Text style={styles.ink}>{`${Math.round(result * 100) / 100}${isArea ? '㎡' : 'm'}`}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  ground: { backgroundColor: look.surface },
  row: {
    minWidth: '100%',
    paddingHorizontal: 10,
    gap: 10,
    justifyContent: 'space-around',
    borderTopWidth: 1,
    borderColor: look.line,
  },
  tab: { flex: 1, borderBottomWidth: 1, borderColor: look.line },
  measured: {
    minWidth: 110,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: look.surface,
  },
  ink: { color: look.ink },
})
