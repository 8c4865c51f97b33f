/*
 * Builds the content of the toolbar for the cleaning tool from the code of the bar. The list of
 * ways, an opened road and a choice of two parts each get their own items, while the buttons below
 * are the same for all codes. Items hold no state and hand each press to cleaningAction, apart
 * from deletion, which opens a dialog.
 */
import { getPublicAssets, getToolAssets } from '@/assets'
import { Action } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import type { ToolbarContent, ToolbarItem, ToolCode } from '../../FunctionModule'
import { cleaningAction } from './cleaningAction'
import { cleaningCodes, imageOf, operationOf, titleOf } from './operations'

/** What the toolbar shows for each code of the tool. */
export function cleaningBars(type: ToolCode): ToolbarContent {
  return {
    data: itemsFor(type).map((item) => ({ ...item, size: 'large' })),
    buttons: [
      ToolbarBtnType.CANCEL,
      {
        type: ConstToolType.MAP_INCREMENT_CHANGE_METHOD,
        title: words().Map_Main_Menu.THEME_METHOD,
        image: getPublicAssets().navigation.btn_increment_change_type,
        action: cleaningAction.changeEditType,
      },
      { type: ToolbarBtnType.FLEX, image: getToolAssets().buttons.fold },
      // An item commits the work on one road; this ends all of it.
      { type: ToolbarBtnType.TOOLBAR_COMMIT, title: words().Prompt.COMPLETE },
    ],
  }
}

/**
 * Codes without items of their own get an empty bar. MAP_TOPO_SMOOTH is one: it has no next,
 * because touching a road is enough to go on.
 */
function itemsFor(type: ToolCode): ToolbarItem[] {
  if (type === ConstToolType.MAP_TOPO_SWITCH_TYPE)
    return cleaningCodes.map((code) => ({
      key: code,
      title: titleOf(code),
      image: imageOf(code),
      // One press both sets up the map for this way and replaces the list by its bar.
      action: () => cleaningAction.switchType(code),
    }))
  if (type === ConstToolType.MAP_TOPO_OBJECT_EDIT_SELECTED) return objectItems()
  // Having a next means that two parts are chosen one after the other, so the user needs a way to
  // confirm them and one to start again.
  return operationOf(type)?.next ? choiceItems() : []
}

/**
 * Shared by two bars with different work behind it: the choice of two parts is sent to the engine,
 * while an opened road is saved.
 */
const commitItem = (action: () => Promise<void>): ToolbarItem => ({
  key: 'COMMIT',
  title: words().Map_Main_Menu.MAP_INCREMENT_COMMIT,
  image: getToolAssets().collection.submit,
  action,
})

const choiceItems = (): ToolbarItem[] => [
  {
    key: 'CANCEL_SELECT',
    title: words().Prompt.CANCEL,
    image: getToolAssets().tools.cancelSelect,
    action: cleaningAction.editCancel,
  },
  commitItem(cleaningAction.editConfirm),
]

/**
 * The tools for one opened road. Moving and the three items for nodes choose what a finger does on
 * the map; the others act at once.
 */
function objectItems(): ToolbarItem[] {
  const texts = words().Map_Main_Menu
  const icons = getPublicAssets().navigation
  const { move, undo, redo } = getToolAssets().edit
  const byFinger = (
    key: string,
    title: string,
    image: ToolbarItem['image'],
    action: number,
  ): ToolbarItem => ({
    key,
    title,
    image,
    // The key goes along so that useFingers can light this item after the action is set.
    // editObject lights 'EDIT_NODE' by the same key, so the two must stay equal.
    action: () => cleaningAction.useFingers(key, action),
  })
  return [
    byFinger('MOVE', texts.MOVE, move, Action.MOVE_GEOMETRY),
    {
      key: 'DELETE',
      title: texts.MAP_TOPO_DELETE_OBJECT,
      image: icons.icon_increment_delete_object,
      // Opens the dialog and deletes nothing itself.
      action: () => GLOBAL.removeObjectDialog?.setDialogVisible(true),
    },
    { key: 'UNDO', title: texts.COLLECTION_UNDO, image: undo, action: cleaningAction.undo },
    { key: 'REDO', title: texts.COLLECTION_REDO, image: redo, action: cleaningAction.redo },
    byFinger('ADD_NODE', texts.MAP_TOPO_ADD_NODE, icons.icon_increment_add_node, Action.VERTEXADD),
    byFinger('EDIT_NODE', texts.MAP_TOPO_EDIT_NODE, icons.icon_increment_edit_node, Action.VERTEXEDIT),
    byFinger(
      'DELETE_NODE',
      texts.MAP_TOPO_DELETE_NODE,
      icons.icon_increment_delete_node,
      Action.VERTEXDELETE,
    ),
    commitItem(cleaningAction.submit),
  ]
}
