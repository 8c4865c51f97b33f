/*
 * Turns the code of an open bar into the items and buttons shown while marks are listed, drawn,
 * picked, edited or styled. markData compares the code with the fixed bars first, then goes by its
 * prefix to editing or styling, which find the kind of mark in the rest of the code. Nothing is
 * kept between calls, so titles and images are looked up afresh for each bar.
 */
import { getToolAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { colors, colorsWithNull } from '@/constants/colors'
import { words } from '@/language'
import { takeStep } from '../../../takeStep'
import type { ToolbarButton, ToolbarContent, ToolbarItem, ToolCode } from '../../FunctionModule'
import { editButtons, modeItem, nodeModes, removeItem, stepItems } from '../edit/editItems'
import { removeAtOnce } from '../edit/removeAtOnce'
import { backToList } from './backToList'
import { fontItems } from './fontItems'
import { markList } from './markList'
import { waitForMark } from './selectMark'
import { styleMark } from './styleMark'

/**
 * Waits for the next mark only if removeAtOnce answers true; otherwise nothing more happens here.
 */
async function remove(): Promise<void> {
  if (await removeAtOnce()) await waitForMark()
}

const cancel = (): ToolbarButton => ({ type: 'cancel', action: backToList })

function drawingButtons(): ToolbarButton[] {
  const { COLLECTION_UNDO, COLLECTION_REDO } = words().Map_Main_Menu
  const { undo, redo } = getToolAssets().edit
  return [
    cancel(),
    { type: 'UNDO', title: COLLECTION_UNDO, image: undo, action: () => takeStep('undo') },
    { type: 'REDO', title: COLLECTION_REDO, image: redo, action: () => takeStep('redo') },
    'toolbar_commit',
  ]
}

/** Only marks and drawings have a style of their own. */
function editing(type: string): ToolbarContent {
  const style = { key: 'tagging_style', title: words().Map_Main_Menu.STYLE_EDIT, action: styleMark }
  // Node modes depend on LINE or REGION in the code, and the style entry on its ending. A line
  // whose code ends in _NOSTYLE therefore keeps its node modes and loses only the style.
  const data: ToolbarItem[] = [
    modeItem('MOVE'),
    removeItem(remove),
    ...stepItems(),
    ...(/LINE|REGION/.test(type) ? nodeModes.map(modeItem) : []),
    ...(type.endsWith('_NOSTYLE')
      ? []
      : [{ ...style, image: getToolAssets().mark.style, size: 'large' } as const]),
  ]
  return { data, buttons: editButtons() }
}

function styling(type: string): ToolbarContent {
  const buttons = ['toolbar_back', 'menu', 'menu_flex', 'toolbar_commit'] as const
  if (type === ConstToolType.MAP_MARKS_TAGGING_STYLE_TEXT_FONT) return { data: fontItems(), buttons }
  // Points and texts get the list without null. LINE_COLOR_SET fails this test and falls through
  // to colorsWithNull, as does REGION_FORECOLOR_SET.
  if (/(POINT|TEXT)_COLOR_SET$/.test(type)) return { data: colors, buttons }
  return { data: type.endsWith('COLOR_SET') ? colorsWithNull : [], buttons }
}

export async function markData(code: ToolCode): Promise<ToolbarContent> {
  const type = String(code)
  if (type === ConstToolType.MAP_MARKS) return { data: await markList(), buttons: [] }
  if (type === ConstToolType.MAP_MARKS_DRAW) return { data: [], buttons: drawingButtons() }
  if (type === ConstToolType.MAP_MARKS_DRAW_TEXT) return { data: [], buttons: [cancel()] }
  if (type === ConstToolType.MAP_MARKS_TAGGING_SELECT) return { data: [], buttons: ['cancel'] }
  // The underscore belongs to the test: a bare edit or style code, with no kind behind it, ends at
  // the empty bar below.
  if (type.startsWith(`${ConstToolType.MAP_MARKS_TAGGING_EDIT}_`)) return editing(type)
  if (type.startsWith(`${ConstToolType.MAP_MARKS_TAGGING_STYLE}_`)) return styling(type)
  return { data: [], buttons: [] }
}
