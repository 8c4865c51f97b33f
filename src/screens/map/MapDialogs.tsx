/*
 * Mounts the dialogs that the tools of a map share, and ties some of them to what follows a
 * confirmation. Their refs go to `slot` under the names of the registry, and the code here reaches
 * them through GLOBAL, so a tool needs no props from this component to open one. A confirmed
 * deletion runs `removeSelected`, then sets the map back to selecting and the toolbar to a tool
 * for the next object. The name from the save dialog goes to `saveAsMap`, and spoken commands go
 * to `AudioAnalyst` together with `back`.
 */
import { StyleSheet, Text } from 'react-native'
import { Action, OMap } from '@/bridge/EngineBridge'
import {
  AudioDialog,
  type AudioDialogHandle,
  CustomAlertDialog,
  type CustomAlertDialogHandle,
  CustomInputDialog,
  type CustomInputDialogHandle,
  Dialog,
  type DialogHandle,
  SaveDialog,
} from '@/components'
import { Message } from '@/components/Dialog/Message'
import { look } from '@/components/look'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { AudioAnalyst } from './AudioAnalyst'
import { MenuAlertDialog } from './MenuAlertDialog'
import { NameDialog } from './NameDialog'
import { removeSelected } from './removeSelected'
import { saveAsMap } from './saveOrLeave'
import { slot } from './slot'
import { ToolbarDispatcher } from './toolbar/ToolbarDispatcher'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Asks whether layers of other coordinate systems are to be fitted into the map. */
    dialog?: DialogHandle | null
    /** Asks before the selected objects are deleted. */
    removeObjectDialog?: DialogHandle | null
    InputDialog?: CustomInputDialogHandle | null
    AlertDialog?: CustomAlertDialogHandle | null
    AudioDialog?: AudioDialogHandle | null
  }
}

/** The tool that has deleted an object waits for the next one to be touched. */
async function waitForNext(): Promise<void> {
  // A type that contains MAP_TOPO_ leads to MAP_TOPO_EDIT; everything else, a missing type
  // included, leads to MAP_EDIT_DEFAULT. `String()` lets the test work on a type that isn't a
  // string.
  const { type = '', setToolbarVisible } = ToolbarDispatcher.getParams()
  const { MAP_TOPO_EDIT, MAP_EDIT_DEFAULT } = ConstToolType
  const next = String(type).includes('MAP_TOPO_') ? MAP_TOPO_EDIT : MAP_EDIT_DEFAULT
  await setToolbarVisible?.(true, next, { isFullScreen: false })
}

/** The questions that tools ask over the map. */
export function MapDialogs({ language, back }: { language: string; back: () => void }) {
  const { Prompt, Application } = words()

  // A falsy answer from the engine leaves the dialog open, so the user can try again or decline.
  async function turnOnProjection() {
    if (await OMap.setDynamicProjection()) GLOBAL.dialog?.setDialogVisible(false)
  }
  // If nothing was removed, there is no message and no change of tool, but the dialog closes all
  // the same. It closes last: after a deletion it stays until action and toolbar are set, and an
  // error on the way leaves it open.
  async function remove() {
    if (await removeSelected()) {
      Toast.show(Prompt.DELETED_SUCCESS)
      await OMap.setAction(Action.SELECT)
      await waitForNext()
    }
    GLOBAL.removeObjectDialog?.setDialogVisible(false)
  }
  return (
    <>
      <Dialog
        ref={slot('dialog')}
        confirmBtnTitle={Prompt.TURN_ON}
        cancelBtnTitle={Prompt.NO}
        confirmAction={turnOnProjection}
      >
        <Message text={Prompt.ENABLE_DYNAMIC_PROJECTION}>
          <Text style={[styles.why, { fontSize: size.fontSize.fontSizeMd }]}>
            {Application.PROJECTION_FITS}
          </Text>
        </Message>
      </Dialog>
      <Dialog
        ref={slot('removeObjectDialog')}
        type="modal"
        backHide
        confirmBtnTitle={Prompt.DELETE}
        cancelBtnTitle={Prompt.CANCEL}
        confirmAction={remove}
      >
        <Message text={Prompt.DELETE_OBJECT} />
      </Dialog>
      <SaveDialog ref={slot('SaveDialog')} confirmAction={({ mapName }) => void saveAsMap(mapName)} />
      <NameDialog />
      <MenuAlertDialog ref={slot('MenuAlertDialog')} backHide />
      <CustomInputDialog ref={slot('InputDialog')} />
      <CustomAlertDialog ref={slot('AlertDialog')} />
      <AudioDialog
        ref={slot('AudioDialog')}
        defaultText={Prompt.SPEECH_TIP}
        language={language}
        onCommand={(spoken) => AudioAnalyst.analyst(spoken, back)}
      />
    </>
  )
}

const styles = StyleSheet.create({ why: { color: look.quiet, textAlign: 'center' } })
