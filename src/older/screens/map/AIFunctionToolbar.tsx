/*
 * Offers a start button over the map that leads into placing the map in the camera's picture. A
 * press slides the button away, sets the shared `AIMAPSUSPENSION` flag and opens a toolbar that
 * holds nothing but a cancel button. The button doesn't come back by itself: that takes a call of
 * `setVisible` on the handle.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { MTBtn } from '@/components'
import { glide } from '@/components/glide'
import { isAcross, useDevice } from '@/components/useDevice'
import { ChunkType } from '@/constants/ChunkType'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { float } from '@/screens/map/float'
import { ToolbarDispatcher } from '@/screens/map/toolbar/ToolbarDispatcher'
import { GLOBAL } from '@/utils/GLOBAL'

export interface AIFunctionToolbarHandle {
  setVisible(visible: boolean, immediately?: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    AIFUNCTIONTOOLBAR?: AIFunctionToolbarHandle | null
    /** The map is to stand in the camera's picture. */
    AIMAPSUSPENSION?: boolean
  }
}

interface AIFunctionToolbarProps {
  ref?: Ref<AIFunctionToolbarHandle>
  /** Key of the map module. */
  type: string
}

/** Begins to put the map into the camera's picture. Only the AR module has that. */
export function AIFunctionToolbar({ ref, type }: AIFunctionToolbarProps) {
  const across = isAcross(useDevice())
  const [{ visible, immediately }, setShown] = useState({ visible: true, immediately: false })
  // Both values sit in one state, so they change in the same render. With `immediately` the glide
  // is left out of the style and the bar jumps to its place.
  const setVisible = (next: boolean, immediately = false) => setShown({ visible: next, immediately })
  useImperativeHandle(ref, () => ({ setVisible }))

  async function begin() {
    setVisible(false)
    GLOBAL.AIMAPSUSPENSION = true
    // The last tool has nothing to do with it.
    ToolbarDispatcher.setData()
    // The functions are fetched at the press and not at render. Each may be missing, and then its
    // step is skipped.
    const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
    showFullMap?.(true)
    await setToolbarVisible?.(true, ConstToolType.AIMapSuspension, {
      containerType: 'table',
      height: ConstToolType.HEIGHT[across ? 0 : 1],
      data: [],
      buttons: ['cancel'],
    })
  }
  // Stands below the hooks, since React needs them to run in the same order in each render,
  // whatever `type` is.
  if (type !== ChunkType.MAP_AR) return null
  return (
    <View
      role="toolbar"
      inert={!visible}
      style={[
        float.card,
        styles.column,
        !immediately && glide('transform'),
        { transform: visible ? [] : [{ translateX: 200 }] },
      ]}
    >
      <MTBtn
        title={words().Map_Main_Menu.START}
        image={getThemeAssets().functionBar.icon_tool_start}
        onPress={() => void begin()}
        style={styles.button}
        imageStyle={styles.icon}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  column: { position: 'absolute', top: 95, right: 20 },
  button: { width: 72, minHeight: 68 },
  icon: { width: 30, height: 30 },
})
