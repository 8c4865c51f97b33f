/*
 * Shows the components that lie over a map, each on a plain coloured ground that stands in for the
 * map. The surface and the two dialogs are opened through refs, while the drag distance is state,
 * because the section's title displays it. What the user draws, confirms or enters goes to say,
 * which shows it in a toast. The bottom bar asks getData for the entries of a key, and so moves
 * between its two levels.
 */
import { type ReactNode, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import {
  BottomBar,
  Button,
  PanResponderView,
  SaveDialog,
  type SaveDialogHandle,
  SaveMapNameDialog,
  type SaveMapNameDialogHandle,
  SurfaceView,
  type SurfaceViewHandle,
} from '@/components'
import { words } from '@/language'
import { Sample } from './Sample'
import { say } from './say'

export function OverMap() {
  const { Prompt } = words()
  const { icon_ar_save_white, icon_ar_back_white } = getThemeAssets().ar
  const surface = useRef<SurfaceViewHandle>(null)
  const save = useRef<SaveDialogHandle>(null)
  const name = useRef<SaveMapNameDialogHandle>(null)
  // The dx of the latest move, kept unrounded; the title rounds it, so a drag of 41.6 reads as 42.
  // It isn't reset when the finger lifts.
  const [drag, setDrag] = useState(0)
  return (
    <>
      <Sample name="SurfaceView: draw a rectangle">
        <View style={styles.row}>
          <Button title="show" onPress={() => surface.current?.show()} />
          <Button title="getResult" onPress={() => say(surface.current?.getResult())} />
        </View>
        <Ground>
          <SurfaceView ref={surface} />
        </Ground>
      </Sample>
      <Sample name={`PanResponderView: drag sideways (${Math.round(drag)})`}>
        <Ground>
          <PanResponderView withTopBar onHandleMove={(_, { dx }) => setDrag(dx)} />
        </Ground>
      </Sample>
      <Sample name="BottomBar">
        <Ground>
          <BottomBar
            getData={(key) => ({
              data:
                key === 'main'
                  ? [{ key: 'more', title: Prompt.SAVE_YES, image: icon_ar_save_white }]
                  : key === 'more'
                    ? [
                        { key: 'main', title: Prompt.CANCEL, image: icon_ar_back_white },
                        {
                          key: 'none',
                          title: Prompt.CONFIRM,
                          image: icon_ar_save_white,
                          // Here key is the argument of getData, not the key of this entry, so the
                          // toast shows "more" and not "none".
                          action: () => say(key),
                        },
                      ]
                    : [],
            })}
          />
        </Ground>
      </Sample>
      <Sample name="SaveDialog, SaveMapNameDialog">
        <View style={styles.row}>
          <Button title="SaveDialog" onPress={() => save.current?.setDialogVisible(true, 'Harbour/2027')} />
          <Button title="SaveMapNameDialog" onPress={() => name.current?.setDialogVisible(true)} />
        </View>
        <Ground>
          <SaveDialog ref={save} confirmAction={say} />
          <SaveMapNameDialog ref={name} wsName="Field" confirmAction={say} />
        </Ground>
      </Sample>
    </>
  )
}

/**
 * The fixed height gives children that fill their parent something to fill, and overflow hidden
 * cuts off what slides or lies beyond the edge.
 */
const Ground = ({ children }: { children: ReactNode }) => <View style={styles.map}>{children}</View>

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  map: { width: '100%', height: 320, overflow: 'hidden', backgroundColor: '#9CB8A0' },
})
