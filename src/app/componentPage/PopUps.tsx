/*
 * Shows the components that pop up, in two groups: those opened over the whole page and those that
 * lie over the view holding them. Every one is driven through a ref, so opening it doesn't render
 * this section again. One PopMenu opens without a position and the other at the page coordinates
 * of the press. The bubble button steps through the four bubble types, one for each press, using a
 * counter that outlives renders.
 */
import { useRef } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import {
  BubblePane,
  type BubblePaneHandle,
  type BubbleType,
  Button,
  DropdownView,
  type DropdownViewHandle,
  HistoryPanel,
  type HistoryPanelHandle,
  ImageButton,
  PopMenu,
  type PopMenuHandle,
  PopModal,
  type PopModalHandle,
  PopView,
  type PopViewHandle,
} from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'

const types: BubbleType[] = ['info', 'success', 'warning', 'error']

export function PopUps() {
  const { Prompt, Profile, Map_Main_Menu } = words()
  const menu = useRef<PopMenuHandle>(null)
  const anchored = useRef<PopMenuHandle>(null)
  const modal = useRef<PopModalHandle>(null)
  const panel = useRef<PopViewHandle>(null)
  const steps = useRef<HistoryPanelHandle>(null)
  const dropdown = useRef<DropdownViewHandle>(null)
  const pane = useRef<BubblePaneHandle>(null)
  // A ref and not state, since nothing on the screen depends on the number itself.
  const count = useRef(0)
  const actions = [Profile.SAVE, Prompt.RENAME, Prompt.DELETE].map((title) => ({
    title,
    action: () => Toast.show(title),
  }))
  // Matched by position with types: the first text goes with 'info', the last with 'error'. A
  // change in the order or length of one list has to be made in the other as well.
  const texts = [
    Map_Main_Menu.START,
    Prompt.SAVE_SUCCESSFULLY,
    Prompt.NO_SEARCH_RESULTS,
    Prompt.NETWORK_ERROR,
  ]
  // One element serves PopModal, DropdownView and PopView; React elements are immutable
  // descriptions, so each place mounts its own copy.
  const text = <Text style={styles.text}>{Prompt.SAVE_TITLE}</Text>
  return (
    <>
      <Sample name="Press to open">
        <View style={styles.row}>
          <Button title="PopMenu" onPress={() => menu.current?.setVisible(true)} />
          <ImageButton
            title="PopMenu, at the finger"
            onPress={({ nativeEvent: { pageX: x, pageY: y } }) =>
              anchored.current?.setVisible(true, { x, y })
            }
          />
          <Button title="PopModal" onPress={() => modal.current?.setVisible()} />
          <Button title="HistoryPanel" onPress={() => steps.current?.open()} />
        </View>
      </Sample>
      <PopMenu ref={menu} title={Prompt.SAVE_TITLE} data={actions} />
      <PopMenu ref={anchored} data={actions} fixOnPhone={false} hasCancel={false} />
      <PopModal ref={modal} aria-label="PopModal">
        {text}
      </PopModal>
      <HistoryPanel ref={steps} can={{ undo: true, redo: false, revert: true }} onStep={Toast.show} />
      <Sample name="These lie over the view that holds them">
        <View style={styles.map}>
          <View style={styles.row}>
            <Button title="PopView" onPress={() => panel.current?.setVisible()} />
            <Button title="DropdownView" onPress={() => dropdown.current?.setVisible(true)} />
            <Button
              title="BubblePane"
              onPress={() => {
                // The count is read before it grows, so presses give 0, 1, 2, 3 and then 0 again.
                // The 4 is the length of types and of texts; a fifth type would never be reached
                // unless it grows too.
                const index = count.current++ % 4
                // The third press has index 2, 'warning', and gets the twelve names "1" to "12",
                // which shows a bubble with a long list. The other types get an empty list.
                const names =
                  types[index] === 'warning' ? Array.from({ length: 12 }, (_, n) => `${n + 1}`) : []
                const bubble = { title: texts[index], names, type: types[index] }
                pane.current?.addBubble(bubble, { top: 110, left: 12 })
              }}
            />
          </View>
          <BubblePane ref={pane} />
          <DropdownView ref={dropdown}>
            <View style={styles.sheet}>{text}</View>
          </DropdownView>
          <PopView ref={panel}>{text}</PopView>
        </View>
      </Sample>
    </>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, alignItems: 'center' },
  map: { width: '100%', height: 400, padding: 12, overflow: 'hidden', backgroundColor: '#9CB8A0' },
  sheet: { backgroundColor: '#FFFFFF' },
  text: { padding: 32, fontSize: 18, textAlign: 'center' },
})
