/*
 * Draws the button components in their variants, so that colour, size, selected and disabled
 * states can be compared by eye. Labels and icons come from the current words and theme assets,
 * and each handler passed is the same toast. It keeps no state: what a button shows follows from
 * the props written here, apart from what the button does itself.
 */
import { StyleSheet, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { BtnOne, BtnTwo, Button, ColorBtn, ImageButton, MTBtn, TextBtn } from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'

export function Buttons() {
  // Looked up while rendering rather than at import, so the labels and icons are those in force
  // when the section is drawn.
  const { Prompt, Profile, Map_Main_Menu } = words()
  const { functionBar, tabBar } = getThemeAssets()
  // Shared by the samples, so the toast tells that a press came through but not which button sent
  // it. It takes no parameters, so whatever a button passes to its handler is dropped.
  const say = () => Toast.show('onPress')
  // The not ready, running and disabled variants get the handler too: a toast from one of them
  // shows that its state lets the press through. The colours double as React keys, so the list
  // must not hold the same colour twice.
  return (
    <>
      <Sample name="Button: BLUE, RED, GRAY, not ready, running">
        <View style={styles.row}>
          <Button title={Prompt.CONFIRM} onPress={say} />
          <Button title={Prompt.DELETE} type="RED" onPress={say} />
          <Button title={Prompt.CANCEL} type="GRAY" onPress={say} />
          <Button title={Prompt.CONFIRM} isReady={false} onPress={say} />
          <Button title={Prompt.CONFIRM} isRunning onPress={say} />
        </View>
      </Sample>
      <Sample name="BtnOne: large, small, disable">
        <View style={styles.row}>
          <BtnOne image={functionBar.icon_tool_collection} title={Profile.MAP} onPress={say} />
          <BtnOne image={functionBar.icon_tool_style} title={Profile.DATA} size="small" onPress={say} />
          <BtnOne image={functionBar.icon_tool_edit} title={Prompt.DELETE} disable onPress={say} />
        </View>
      </Sample>
      <Sample name="MTBtn: large, normal, small; selected; flash">
        <View style={styles.row}>
          <MTBtn image={functionBar.icon_tool_start} title={Map_Main_Menu.START} size="large" onPress={say} />
          <MTBtn image={functionBar.icon_tool_add} title={Map_Main_Menu.OPEN} onPress={say} />
          <MTBtn image={functionBar.icon_tool_tools} title={Map_Main_Menu.TOOLS} size="small" onPress={say} />
          <MTBtn
            image={tabBar.tab_map}
            selectedImage={tabBar.tab_map_selected}
            title={Profile.MAP}
            selected
          />
          <MTBtn
            image={tabBar.tab_map}
            selectedImage={tabBar.tab_map_selected}
            title="flash"
            selectMode="flash"
            onPress={say}
          />
        </View>
      </Sample>
      <Sample name="ImageButton: column, row, not enabled">
        <View style={styles.row}>
          <ImageButton icon={functionBar.icon_tool_navigation} title={Profile.MAP} onPress={say} />
          <ImageButton
            icon={functionBar.icon_tool_navigation}
            title={Profile.MAP}
            direction="row"
            onPress={say}
          />
          <ImageButton icon={functionBar.icon_tool_navigation} title={Profile.MAP} enabled={false} />
        </View>
      </Sample>
      <Sample name="TextBtn, not ready, BtnTwo">
        <View style={styles.row}>
          <TextBtn btnText={Profile.SAVE} btnClick={say} />
          <TextBtn btnText={Profile.SAVE} isReady={false} btnClick={say} />
          <BtnTwo text={Profile.SAVE} btnClick={say} />
        </View>
      </Sample>
      <Sample name="ColorBtn">
        <View style={[styles.row, { gap: 0 }]}>
          {['#FFFFFF', '#D81E06', '#F5A300', '#2E9E4F'].map((background) => (
            <ColorBtn key={background} background={background} onPress={say} />
          ))}
        </View>
      </Sample>
    </>
  )
}

/**
 * Rows wrap when the buttons don't fit the width. The ColorBtn sample puts `gap: 0` after this
 * style in its array, and the later entry wins, so its swatches touch instead of standing 16
 * apart.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 16, alignItems: 'center' },
})
