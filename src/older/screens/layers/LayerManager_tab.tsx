/*
 * Draws a toolbar with buttons for adding layers, saving, making a group and changing the map. It
 * keeps no state and does none of the work itself: a press is handed to the caller's prop, and
 * does nothing if that is missing.
 */
import { StyleSheet, View } from 'react-native'
import { getToolAssets } from '@/assets'
import { MTBtn } from '@/components'
import { layerIcon } from '@/components/layerIcon'
import { look } from '@/components/look'
import { words } from '@/language'

interface Props {
  addDataset?(): void
  showSaveDialog?(visible: boolean): void
  addLayerGroup?(): void
  mapChange?(): void
}

/** What can be done with the layers of a map as a whole. */
export function LayerManager_tab({ addDataset, showSaveDialog, addLayerGroup, mapChange }: Props) {
  const { start, list } = getToolAssets()
  const { Workspace_Pages, Profile } = words()
  // `showSaveDialog` is wrapped because it needs its flag. The titles also serve as React keys, so
  // they have to differ from each other in each language.
  const buttons = [
    [Workspace_Pages.ADD_LAYERS, list.add, addDataset],
    [Profile.SAVE, start.save, () => showSaveDialog?.(true)],
    [Workspace_Pages.NEW_GROUP, layerIcon('layerGroup'), addLayerGroup],
    [Workspace_Pages.CHANGE_MAP, list.map, mapChange],
  ] as const
  return (
    <View role="toolbar" style={styles.bar}>
      {buttons.map(([title, image, action]) => (
        <MTBtn key={title} size="small" title={title} image={image} onPress={() => action?.()} />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-around',
    backgroundColor: look.surface,
  },
})
