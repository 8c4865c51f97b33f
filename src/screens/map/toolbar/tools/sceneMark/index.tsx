/*
 * Puts a menu of drawable things over the open scene and swaps it for editing buttons while one is
 * drawn. A tap on the menu starts the engine's drawing mode and then shows the toolbar again under
 * the code of that kind. `contentOf` tells the two states apart by this code alone, and so does
 * `endDrawing`, the hook for closing. Texts take one step more, because the engine calls back with
 * a place and a dialog asks for the words.
 */
import { getPublicAssets, getThemeAssets, getToolAssets } from '@/assets'
import { OScene } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { type LanguagePack, words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { succeeds, tellFailure } from '@/utils/whyFailed'
import { FunctionModule, type ToolbarContent, type ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { giveTouchesBack, isSceneOpen } from '../scene/sceneTouch'
import { MarkTextDialog, type TextPoint } from './MarkTextDialog'

const { MAP3D_MARK } = ConstToolType

/**
 * The record key of a kind doubles as the toolbar type while it is drawn. `title` and `failure`
 * are keys of the language pack, not texts, so the words are looked up when they are needed.
 */
interface Kind {
  key: string
  title: keyof LanguagePack['Map_Main_Menu']
  failure: keyof LanguagePack['Prompt']
  image: 'point' | 'text' | 'dotLine' | 'dotRegion'
  start(): Promise<unknown>
}

/** What can be drawn into a scene, in the order of the menu. */
const kinds: Readonly<Record<string, Kind>> = {
  MAP3D_SYMBOL_POINT: {
    key: 'map3DPoint',
    title: 'TOOLS_3D_CREATE_POINT',
    failure: 'FAILED_TO_CREATE_POINT',
    image: 'point',
    start: () => OScene.startDrawFavorite(words().Prompt.POI),
  },
  MAP3D_SYMBOL_TEXT: {
    key: 'map3DText',
    title: 'TOOLS_CREATE_TEXT',
    failure: 'FAILED_TO_CREATE_TEXT',
    image: 'text',
    // Starting only hands over the callback; the dialog appears when the engine calls `askForText`
    // with a place.
    start: () => OScene.startDrawText({ callback: askForText }),
  },
  MAP3D_SYMBOL_POINTLINE: {
    key: 'map3DPiontLine',
    title: 'TOOLS_CREATE_LINE',
    failure: 'FAILED_TO_CREATE_LINE',
    image: 'dotLine',
    start: () => OScene.startDrawLine(),
  },
  MAP3D_SYMBOL_POINTSURFACE: {
    key: 'map3DPointSurface',
    title: 'TOOLS_CREATE_REGION',
    failure: 'FAILED_TO_CREATE_REGION',
    image: 'dotRegion',
    start: () => OScene.startDrawArea(),
  },
}

/** Draws points, texts, lines and regions into the scene. They are saved with it. */
export const mark3DModule = () =>
  new FunctionModule({
    type: MAP3D_MARK,
    image: getThemeAssets().functionBar.icon_tool_mark,
    getData: contentOf,
    actions: { close: endDrawing },
    action() {
      return this.open()
    },
  })

/**
 * The module's own type gives the menu; whatever other type comes in gives the buttons for
 * drawing.
 */
function contentOf(type: ToolCode): ToolbarContent {
  const { mark, buttons } = getToolAssets()
  if (type === MAP3D_MARK) {
    const texts = words().Map_Main_Menu
    return {
      data: [
        ...Object.entries(kinds).map(([code, { key, title, image }]) => ({
          key,
          title: texts[title],
          image: mark[image],
          action: () => startDrawing(code),
        })),
        {
          key: 'closeAllLabel',
          title: texts.TOOLS_CLEAN_PLOTTING,
          image: buttons.clear,
          action: removeAll,
        },
      ],
    }
  }
  // Built for each kind but left out for points below, so a point has only cancel, undo and save.
  const clear = {
    type: ToolbarBtnType.CLEAR_CURRENT_LABEL,
    title: words().Analyst_Labels.CLEAR,
    image: buttons.clear,
    action: () => OScene.clearcurrentLabel(),
  }
  return {
    buttons: [
      ToolbarBtnType.CANCEL,
      {
        type: ToolbarBtnType.BACK,
        title: words().Prompt.UNDO,
        image: getThemeAssets().publicAssets.icon_undo_dark,
        action: () => OScene.symbolback(),
      },
      ...(type === 'MAP3D_SYMBOL_POINT' ? [] : [clear]),
      {
        type: ToolbarBtnType.SAVE,
        title: words().Profile.SAVE,
        image: getPublicAssets().common.icon_confirm,
        action: save,
      },
    ],
  }
}

/**
 * `code` must be a key of `kinds`, as the lookup isn't checked. Without an open scene nothing
 * happens.
 */
async function startDrawing(code: string): Promise<void> {
  if (!isSceneOpen()) return
  const { start, failure } = kinds[code]!
  try {
    await start()
    // Inside the `try` as well, so a listener that can't be switched counts as a failed start and
    // the menu stays.
    await OScene.checkoutListener('startLabelOperate')
  } catch (error) {
    return tellFailure(words().Prompt[failure], error)
  }
  // Reached only after a successful start, so the editing buttons never show without a drawing
  // mode behind them.
  const { setToolbarVisible } = ToolbarDispatcher.getParams()
  await setToolbarVisible?.(true, code, { containerType: 'typeNull', isFullScreen: false })
}

/** The dialog lies over the scene; the toolbar only holds it. */
function askForText(place: TextPoint): void {
  const done = () => GLOBAL.toolBox?.setState({ customView: undefined })
  GLOBAL.toolBox?.setState({ customView: () => <MarkTextDialog place={place} done={done} /> })
}

async function save(): Promise<void> {
  const { SAVE_SUCCESSFULLY, SAVE_FAILED } = words().Prompt
  // Only an explicit `false` counts as a refusal; an answer of `undefined` passes as saved.
  const saving = OScene.save().then((answer) => answer !== false)
  if (await succeeds(saving, SAVE_FAILED)) Toast.show(SAVE_SUCCESSFULLY)
}

async function removeAll(): Promise<void> {
  if (!isSceneOpen()) return
  await OScene.closeAllLabel()
  await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
}

/**
 * Closing the menu itself only gives the touches back; labels are cleared just when the type is
 * one of `kinds`.
 */
async function endDrawing(type: ToolCode): Promise<false> {
  if (type in kinds) await OScene.clearAllLabel()
  await giveTouchesBack()
  return false
}
