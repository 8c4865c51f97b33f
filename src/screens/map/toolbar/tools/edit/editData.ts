/*
 * Chooses the toolbar for the kind of object being edited. The table holds functions, so the items
 * are built anew on each call of `editData`. A code without an entry gets no items, just buttons
 * to cancel and commit.
 */
import { ConstToolType } from '@/constants/ConstToolType'
import { GLOBAL } from '@/utils/GLOBAL'
import type { ToolbarContent, ToolbarItem, ToolCode } from '../../FunctionModule'
import { type EditMode, editButtons, modeItem, nodeModes, removeItem, stepItems } from './editItems'
import { removeAtOnce } from './removeAtOnce'
import { waitForObject } from './waitForObject'

const { MAP_EDIT_POINT, MAP_EDIT_LINE, MAP_EDIT_REGION, MAP_EDIT_TEXT, MAP_EDIT_PLOT } = ConstToolType

/**
 * Removes nothing itself: it only opens the dialog, and does nothing while none is registered.
 */
const ask = () => GLOBAL.removeObjectDialog?.setDialogVisible(true)

/**
 * Text skips that dialog. `waitForObject` runs only after `removeAtOnce` has answered with
 * something truthy.
 */
async function removeText(): Promise<void> {
  if (await removeAtOnce()) await waitForObject()
}

/**
 * The extra modes come last, in the order given; points pass none.
 */
const usual = (...more: EditMode[]): ToolbarItem[] => [
  modeItem('MOVE'),
  removeItem(ask),
  ...stepItems(),
  ...more.map(modeItem),
]

/** What can be done to each kind of object. */
const items: Partial<Record<ToolCode, () => ToolbarItem[]>> = {
  [MAP_EDIT_POINT]: () => usual(),
  [MAP_EDIT_LINE]: () => usual(...nodeModes),
  [MAP_EDIT_REGION]: () =>
    usual(
      ...nodeModes,
      'ERASE_REGION',
      'SPLIT_REGION',
      'MERGE',
      'DRAWREGION_ERASE_REGION',
      'DRAWREGION_HOLLOW_REGION',
      'FILL_HOLLOW_REGION',
      'PATCH_HOLLOW_REGION',
    ),
  [MAP_EDIT_TEXT]: () => [modeItem('MOVE'), removeItem(removeText), ...stepItems()],
  [MAP_EDIT_PLOT]: () => [modeItem('EDIT_NODE'), removeItem(ask), ...stepItems()],
}

export function editData(type: ToolCode): ToolbarContent {
  const content = items[type]?.()
  if (content) return { data: content, buttons: editButtons() }
  return { data: [], buttons: ['cancel', 'placeholder', 'toolbar_commit'] }
}
