import { getToolAssets } from '@/assets'
import { Action, OMap } from '@/bridge/EngineBridge'
import { type LanguagePack, words } from '@/language'
import { color } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { takeStep } from '../../../takeStep'
import type { ToolbarButton, ToolbarItem } from '../../FunctionModule'

/** What fingers do to the edited object once the button was tapped. */
const modes = {
  MOVE: ['MOVE', 'move', Action.MOVE_GEOMETRY],
  EDIT_NODE: ['EDIT_NODES', 'editNodes', Action.VERTEXEDIT],
  DELETE_NODE: ['EDIT_DELETE_NODES', 'deleteNodes', Action.VERTEXDELETE],
  ADD_NODE: ['EDIT_ADD_NODES', 'addNodes', Action.VERTEXADD],
  ERASE_REGION: ['EDIT_ERASE', 'erase', Action.ERASE_REGION],
  SPLIT_REGION: ['EDIT_SPLIT', 'split', Action.SPLIT_BY_LINE],
  MERGE: ['EDIT_UNION', 'unite', Action.UNION_REGION],
  DRAWREGION_ERASE_REGION: ['FREE_DRAW_ERASE', 'drawErase', Action.DRAWREGION_ERASE_REGION],
  DRAWREGION_HOLLOW_REGION: ['EDIT_DRAW_HOLLOW', 'drawHole', Action.DRAWREGION_HOLLOW_REGION],
  FILL_HOLLOW_REGION: ['EDIT_FILL_HOLLOW', 'fillHole', Action.FILL_HOLLOW_REGION],
  PATCH_HOLLOW_REGION: ['EDIT_PATCH_HOLLOW', 'patchHole', Action.PATCH_HOLLOW_REGION],
} as const satisfies Record<
  string,
  readonly [keyof LanguagePack['Map_Main_Menu'], keyof ReturnType<typeof getToolAssets>['edit'], number]
>

export type EditMode = keyof typeof modes

export const nodeModes = ['EDIT_NODE', 'DELETE_NODE', 'ADD_NODE'] as const

/** The button of a mode. It stays lit for as long as the mode lasts. */
export function modeItem(key: EditMode): ToolbarItem {
  const [title, image, action] = modes[key]
  return {
    key,
    title: words().Map_Main_Menu[title],
    image: getToolAssets().edit[image],
    size: 'large',
    async action() {
      await OMap.setAction(action)
      light(key)
    },
  }
}

/** To be seen in the sun, too. */
const lit = `${color.accent}40`

/** The item of the mode that is on. */
export function light(key: string): void {
  const { toolBox } = GLOBAL
  const items = toolBox?.state.data as readonly ToolbarItem[] | undefined
  toolBox?.setState({
    data: items?.map((item) => ({ ...item, background: item.key === key ? lit : undefined })),
  })
}

/** Below the items: drop the edit, fold them away, keep the edit. */
export const editButtons = (): ToolbarButton[] => [
  'toolbar_back',
  { type: 'flex', image: getToolAssets().buttons.fold },
  'toolbar_commit',
]

export function removeItem(remove: () => unknown): ToolbarItem {
  const title = words().Map_Main_Menu.EDIT_DELETE
  return { key: 'DELETE', title, image: getToolAssets().edit.remove, size: 'large', action: remove }
}

/** Undo and redo: of the drawing, else of the edit, else of the map. */
export function stepItems(): ToolbarItem[] {
  const { COLLECTION_UNDO, COLLECTION_REDO } = words().Map_Main_Menu
  const { undo, redo } = getToolAssets().edit
  return [
    { key: 'UNDO', title: COLLECTION_UNDO, image: undo, size: 'large', action: () => takeStep('undo') },
    { key: 'REDO', title: COLLECTION_REDO, image: redo, size: 'large', action: () => takeStep('redo') },
  ]
}
