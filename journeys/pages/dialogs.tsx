import { type ReactNode, useRef, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { Text, View } from 'react-native'
import { DialogFault } from '../../src/app/DialogFault'
import { PageDialog } from '../../src/app/PageDialog'
import { ToastHost } from '../../src/app/ToastHost'
import { Button } from '../../src/components/Button/Button'
import {
  CustomInputDialog,
  type CustomInputDialogHandle,
} from '../../src/components/Dialog/CustomInputDialog'
import { InputDialog, type InputDialogHandle } from '../../src/components/Dialog/InputDialog'
import { Message } from '../../src/components/Dialog/Message'
import { NameList } from '../../src/components/Dialog/NameList'
import { SimpleDialog, type SimpleDialogHandle } from '../../src/components/Dialog/SimpleDialog'
import { isMeant } from '../../src/components/isMeant'
import { DropdownView, type DropdownViewHandle } from '../../src/components/Pop/DropdownView'
import { PopView, type PopViewHandle } from '../../src/components/Pop/PopView'
import { persistor, StoreProvider, setNav, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'
import { NavigationService } from '../../src/utils/navigation/NavigationService'
import { Toast } from '../../src/utils/toast'

/** Dialogs and panels as screens use them, a question about somebody who may go, and what they report. */
function Dialogs() {
  const question = useRef<SimpleDialogHandle>(null)
  const [friend, setFriend] = useState<{ name: string } | undefined>({ name: 'Bo' })
  // Written on each render, so content rendered later reads the current friend, not the one from
  // when the button was pressed. Once he is gone, reading his name throws, and `DialogFault`
  // stands round the question for that.
  known.friend = friend
  // Content goes in before the question becomes visible. It is a function rather than finished
  // elements, so it can give a different result when it is rendered again.
  const ask = (renderCustomeView: () => ReactNode) => {
    question.current?.set({ renderCustomeView })
    question.current?.setVisible(true)
  }
  const number = useRef<CustomInputDialogHandle>(null)
  const name = useRef<InputDialogHandle>(null)
  const hint = useRef<SimpleDialogHandle>(null)
  const panel = useRef<PopViewHandle>(null)
  const filter = useRef<DropdownViewHandle>(null)
  const report = (text: string) => {
    // Appends, so the title keeps the order of the answers: confirming 4 and later cancelling
    // leaves `[4][cancelled]` at its end.
    document.title += `[${text}]`
  }
  return (
    <View style={{ position: 'absolute', inset: 0 }}>
      <Button
        title="Width"
        onPress={() =>
          number.current?.setDialogVisible(true, {
            title: 'Width in metres',
            value: '4',
            cancelAction: () => report('cancelled'),
            async confirmAction(value) {
              // Reported before the wait below, so the title shows that confirming has begun while
              // the dialog still has no result.
              report(value)
              // The journey says when that is done.
              await new Promise((answer) => Object.assign(window, { answer }))
              // Reached only once `window.answer()` has been called. "4" gives true; "0", "-1" and
              // an empty text give false, and so does "abc", because NaN is not greater than 0.
              return Number(value) > 0
            },
          })
        }
      />
      <Button title="Name" onPress={() => name.current?.setDialogVisible(true)} />
      <Button title="Hint" onPress={() => hint.current?.setVisible(true)} />
      <Button title="Filter" onPress={() => filter.current?.setVisible(true)} />
      <Button title="Panel" onPress={() => panel.current?.setVisible(true)} />
      <Button
        title="Delete"
        onPress={() => {
          Toast.show('Saved Successfully')
          ask(() => (
            <Message withPicture={false} text="These maps use it:">
              <NameList names={['Bridge', 'Dam', 'Field', 'Harbour', 'Mill', 'Quay', 'Square', 'Town']} />
            </Message>
          ))
        }}
      />
      <Button title="Send" onPress={() => ask(() => <Text>{known.friend!.name}</Text>)} />
      <Button
        title="Log out"
        onPress={() => {
          // Has to come before `isMeant`, which is handed a text but no dialog.
          GLOBAL.SimpleDialog = question.current
          void isMeant('Log out?').then((isSure) => report(`sure: ${isSure}`))
          // The session ends by itself, and the page closes.
          setTimeout(() => {
            // Runs 100 ms after the press whether or not the question has been answered, so the
            // friend and the routes can vanish beneath an open dialog.
            setFriend(undefined)
            void store.dispatch(setNav({ index: 0, routes: [] }))
          }, 100)
        }}
      />
      <Text>Below</Text>
      <DialogFault>
        <PageDialog ref={question} />
      </DialogFault>
      <ToastHost />
      <CustomInputDialog ref={number} />
      <SimpleDialog
        ref={hint}
        text="Look again?"
        disableBackTouch={false}
        cancelAction={() => report('no')}
      />
      <InputDialog
        ref={name}
        title="Name of the road"
        confirmAction={(value) => {
          report(value)
          // This handler closes its dialog itself; the one for the width returns a boolean
          // instead.
          name.current?.setDialogVisible(false)
        }}
      />
      <PopView ref={panel}>
        <Button title="Rename" onPress={() => report('renamed')} />
      </PopView>
      <DropdownView ref={filter}>
        <Button title="Nearest" />
      </DropdownView>
    </View>
  )
}

const known: { friend?: { name: string } } = {}

const state = { index: 0, routes: [{ name: 'Chat', key: 'chat' }] }
NavigationService.setTopLevelNavigator({ isReady: () => true, getRootState: () => state } as never)

createRoot(document.body.appendChild(document.createElement('div'))).render(
  <StoreProvider store={store} persistor={persistor}>
    <Dialogs />
  </StoreProvider>,
)
