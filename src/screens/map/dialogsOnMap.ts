import type { InputDialogHandle, SaveDialogHandle } from '@/components'
import type { InputDialogOptions } from '@/components/Dialog/InputDialog'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import type { MenuAlertDialogHandle } from './MenuAlertDialog'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Asks what a copy of the open map is to be called. */
    SaveDialog?: SaveDialogHandle | null
    /** Asks for the name of anything else. */
    NameDialog?: InputDialogHandle | null
    MenuAlertDialog?: MenuAlertDialogHandle | null
  }
}

/** The dialogs over the open map that any tool may use. */
export const dialogsOnMap = {
  /** Asks for a name, and saves a copy of the open map under it. */
  setSaveMapDialogVisible(visible: boolean): void {
    GLOBAL.SaveDialog?.setDialogVisible(visible, visible ? store.getState().map.currentMap.name : undefined)
  },
  /** Asks for a name. Whoever gets it hides the dialog. */
  setInputDialogVisible(visible: boolean, options: InputDialogOptions = {}): void {
    GLOBAL.NameDialog?.setDialogVisible(visible, options)
  },
  getMenuAlertDialogRef: () => GLOBAL.MenuAlertDialog,
}

export type DialogsOnMap = typeof dialogsOnMap
