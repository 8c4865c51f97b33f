/*
 * Leads the user from a drawn rectangle to a box that cuts the scene, and supplies the toolbar for
 * each stage. startClipping opens the drawing stage, clip turns the rectangle into a box and
 * begins the shared clipSetting, and from then on the buttons, the panel and the strip work on
 * that setting. The stages are toolbar types, so going from one to another means opening the
 * toolbar with another type. Both ending and drawing anew go through clipSetting.end, which makes
 * the scene whole.
 */
import { getPublicAssets, getToolAssets } from '@/assets'
import { OScene } from '@/bridge/EngineBridge'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { isBase } from '@/screens/scene/layers/sceneMenu'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import type { ToolbarContent, ToolbarMenuItem, ToolCode } from '../../FunctionModule'
import type { ToolbarVisibleParams } from '../../ToolBarShell'
import { BoxStrip } from './BoxStrip'
import { ClipPanel } from './ClipPanel'
import { type BoxValue, type ClipSetting, clipSetting, rounded } from './clipSetting'
import { isSceneOpen } from './sceneTouch'

const drawing = 'MAP3D_BOX_CLIPPING'
const clipped = 'MAP3D_BOX_CLIP'
const panel = 'MAP3D_CLIP_SHOW'

export const isClipping = (type: ToolCode): boolean => [drawing, clipped, panel].includes(String(type))

/**
 * Later params win: a caller that names a containerType replaces 'typeNull'. Without a toolbox
 * nothing happens.
 */
const open = (type: string, params?: ToolbarVisibleParams) =>
  GLOBAL.toolBox?.setVisible(true, type, { containerType: 'typeNull', isFullScreen: false, ...params })

/** Lets a finger draw the rectangle round what is to be cut out. */
export async function startClipping(): Promise<void> {
  if (!isSceneOpen()) return
  GLOBAL.action3d = 'PAN3D_FIX'
  GLOBAL.MapSurfaceView?.show(true)
  await open(drawing)
}

async function clip(): Promise<void> {
  // The first and third entries serve as opposite corners. Without a surface the list is empty and
  // the user is asked to draw first.
  const [start, , end] = GLOBAL.MapSurfaceView?.getResult() ?? []
  // A rectangle without width or height is refused: from (10, 20) to (10, 80) counts as not drawn.
  const isDrawn = start && end && start.x !== end.x && start.y !== end.y
  if (!isDrawn) return Toast.show(words().Map_Main_Menu.CUT_FIRST)
  const corners = {
    startX: Math.trunc(start.x),
    startY: Math.trunc(start.y),
    endX: Math.trunc(end.x),
    endY: Math.trunc(end.y),
  }
  const box = await OScene.clipByBox({ ...corners, clipInner: true, layers: [], isCliped: false }).catch(
    (error: unknown) => console.warn(`No box comes of the rectangle: ${error}`),
  )
  // The drawing surface is still up here, so the user can draw another rectangle and confirm
  // again.
  if (!box) return Toast.show(words().Application.ONLY_SKY)
  const all = [...(await OScene.getLayerList()), ...(await OScene.getTerrainLayerList())]
  // begin only stores the setting, because the call above has cut the scene already. It must come
  // before open(clipped), whose buttons read clipInner from it.
  clipSetting.begin({
    ...rounded(box as ClipSetting),
    // What the globe wears is cut with the ground.
    layers: all.filter((layer) => !isBase(layer)).map(({ name }) => ({ name, selected: true })),
  })
  GLOBAL.MapSurfaceView?.show(false)
  await open(clipped)
}

export function clipContent(type: ToolCode): ToolbarContent {
  if (type === drawing)
    return {
      buttons: [
        ToolbarBtnType.CANCEL,
        {
          type: ToolbarBtnType.COMMIT_3D_CUT,
          title: words().Prompt.COMMIT,
          image: getPublicAssets().common.icon_confirm,
          action: clip,
        },
      ],
    }
  // The clipped and panel stages share their buttons; only the panel stage adds a view.
  return { buttons: buttons(), customView: type === panel ? () => <ClipPanel /> : undefined }
}

function buttons(): ToolbarContent['buttons'] {
  const { CLIP_LAYER, CLIP_INNER } = words().Map_Main_Menu
  const { tab_layer, scene_tool_clip_in, scene_tool_clip_out } = getPublicAssets().mapTools
  return [
    ToolbarBtnType.CANCEL,
    { type: ToolbarBtnType.CLIP_LAYER, title: CLIP_LAYER, image: tab_layer, action: showOrHidePanel },
    ToolbarBtnType.MENU,
    {
      type: ToolbarBtnType.CHANGE_CLIP,
      title: CLIP_INNER,
      image: clipSetting.now()?.clipInner ? scene_tool_clip_in : scene_tool_clip_out,
      action: turnInsideOut,
    },
    {
      type: ToolbarBtnType.CLEAR,
      title: words().Analyst_Labels.CLEAR,
      image: getToolAssets().buttons.clear,
      action: drawAnew,
    },
  ]
}

const showOrHidePanel = (type: ToolCode) =>
  type === panel ? open(clipped) : open(panel, { containerType: 'colorTable' })

async function turnInsideOut(): Promise<void> {
  // Reads the value at the moment of the press. The toolbar is opened again afterwards because the
  // button's image is chosen when the buttons are built.
  clipSetting.change({ clipInner: !clipSetting.now()?.clipInner })
  await open(clipped)
}

async function drawAnew(): Promise<void> {
  // The old cut has to be gone before a new rectangle is drawn.
  await clipSetting.end()
  await startClipping()
}

export async function endClipping(): Promise<void> {
  GLOBAL.MapSurfaceView?.show(false)
  await clipSetting.end()
}

/** The values of the box that a finger can drag. */
export function clipMenu(): ToolbarMenuItem[] {
  const texts = words().Map_Main_Menu
  const titles: readonly (readonly [BoxValue, string])[] = [
    ['length', texts.CLIP_AREA_SETTINGS_LENGTH],
    ['width', texts.CLIP_AREA_SETTINGS_WIDTH],
    ['height', texts.CLIP_AREA_SETTINGS_HEIGHT],
    ['X', 'X'],
    ['Y', 'Y'],
    ['Z', 'Z'],
  ]
  // zRot is missing from this list; it can be changed in the panel only.
  return titles.map(([selectKey, key]) => ({
    key,
    selectKey,
    action: () =>
      open(clipped, {
        containerType: 'horizontalTable',
        selectKey,
        // The key gives each value a strip of its own, so no state is carried over from the value
        // chosen before.
        customView: () => <BoxStrip key={selectKey} name={selectKey} title={key} toMenu={showMenu} />,
      }),
  }))
}

/**
 * Passing false as isShown makes the result certain: the menu opens, whatever the toolbox says.
 */
const showMenu = () => showOrHideMenu(GLOBAL.toolBox?.state.selectKey ?? '', false)

/**
 * The default is read at each call, so leaving it out turns the menu over: shown becomes hidden
 * and the other way round.
 */
export const showOrHideMenu = (selectKey: string, isShown = GLOBAL.toolBox?.state.showMenuDialog) =>
  open(clipped, { showMenuDialog: !isShown, selectKey })
