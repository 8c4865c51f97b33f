/*
 * Offers the flight routes of a scene, plays a chosen one and records new ones. The module opens
 * with the list of routes; choosing one sets the position and shows the play toolbar, while the
 * button in the list's header leads to recording. All three toolbars take their content from one
 * table keyed by type. Touches are taken over before the list opens and given back in close, which
 * also undoes what the stage it leaves has begun.
 */
import { getThemeAssets, getToolAssets } from '@/assets'
import { OScene } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { FunctionModule, type ToolbarContent, type ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

const { MAP3D_TOOL_FLYLIST, MAP3D_TOOL_FLY, MAP3D_TOOL_NEWFLY } = ConstToolType

/** Flies through the scene along its routes, and records new ones. */
export const fly3DModule = () =>
  new FunctionModule({
    type: MAP3D_TOOL_FLYLIST,
    image: getThemeAssets().functionBar.icon_tool_flight,
    // A type without an entry gets an empty toolbar rather than an error.
    getData: (type) => contents[type]?.() ?? { data: [], buttons: [] },
    actions: {
      async listAction(type, { index }) {
        // Only the list of routes has rows to choose from, and index is the row's place in the
        // order the scene gave.
        if (type !== MAP3D_TOOL_FLYLIST) return
        await OScene.setPosition(index)
        await show(MAP3D_TOOL_FLY)
      },
      close,
    },
    async action() {
      // takeTouches catches its own failure, so the list opens even if the listener can't be
      // changed.
      await takeTouches('startMeasure')
      await this.open(MAP3D_TOOL_FLYLIST, { containerType: 'list' })
    },
  })

/**
 * Functions, not finished objects: words and images are read when a toolbar is shown, and the list
 * of routes is fetched anew each time.
 */
const contents: Record<ToolCode, () => ToolbarContent | Promise<ToolbarContent>> = {
  [MAP3D_TOOL_FLYLIST]: routeList,

  [MAP3D_TOOL_FLY]() {
    const { COLLECTION_START, COLLECTION_PAUSE } = words().Map_Main_Menu
    const { play, pause } = getToolAssets().flight
    return {
      data: [
        { key: 'startFly', title: COLLECTION_START, image: play, action: () => OScene.flyStart() },
        { key: 'stop', title: COLLECTION_PAUSE, image: pause, action: () => OScene.flyPause() },
      ],
      buttons: ['cancel'],
    }
  },

  [MAP3D_TOOL_NEWFLY]() {
    const { FLY_ADD_STOPS, FLY, COLLECTION_PAUSE } = words().Map_Main_Menu
    const { PLEASE_ADD_STOP, FIELD_TO_PAUSE } = words().Prompt
    const { addStop, fly, pause } = getToolAssets().flight
    // Wraps an action so that a rejection is told to the user with a message that fits the button,
    // and doesn't go unhandled.
    const orSay = (work: () => Promise<unknown>, failure: string) => () =>
      work().catch((error: unknown) => tellFailure(failure, error))
    return {
      data: [
        { key: 'startFly', title: FLY_ADD_STOPS, image: addStop, action: addStopHere },
        {
          key: 'stop',
          title: FLY,
          image: fly,
          action: orSay(() => OScene.saveRoutStop(), PLEASE_ADD_STOP),
        },
        {
          key: 'pause',
          title: COLLECTION_PAUSE,
          image: pause,
          action: orSay(() => OScene.pauseRoutStop(), FIELD_TO_PAUSE),
        },
      ],
      buttons: ['cancel'],
    }
  },
}

async function routeList(): Promise<ToolbarContent> {
  const title = words().Map_Main_Menu.FLY_ROUTE
  const { route, newRoute } = getToolAssets().flight
  try {
    // Awaited inside the try, so a failing call ends in the catch below.
    const routes = await OScene.getFlyRouteNames()
    const create = (
      <MTBtn
        key="new"
        aria-label={words().Map_Main_Menu.FLY_ADD_STOPS}
        image={newRoute}
        onPress={() => void show(MAP3D_TOOL_NEWFLY)}
        imageStyle={{ width: 28, height: 28 }}
      />
    )
    return {
      data: [
        { title, image: route, data: routes.map((each) => ({ ...each, image: route })), buttons: [create] },
      ],
      buttons: ['cancel'],
    }
  } catch (error) {
    // The toolbar still opens after a failure, with the title, no routes and no button for a new
    // one.
    console.warn(`The flights can't be listed: ${error}`)
    Toast.show(words().Prompt.NO_FLY)
    return { data: [{ title, data: [] }], buttons: ['cancel'] }
  }
}

async function show(code: string): Promise<void> {
  const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
  showFullMap?.(true)
  // The content is ready before the toolbar is shown. The code must be a key of contents, as both
  // callers make sure. What the content holds is spread last and wins over isFullScreen.
  await setToolbarVisible?.(true, code, { isFullScreen: false, ...(await contents[code]!()) })
}

async function addStopHere(): Promise<void> {
  const { ADD_SUCCESS, ADD_FAILED } = words().Prompt
  const isAdded = await OScene.saveCurrentRoutStop().catch((error) => tellFailure(ADD_FAILED, error))
  // Success is told only if the scene's answer is truthy, not merely because the call has ended.
  if (isAdded) Toast.show(ADD_SUCCESS)
}

/**
 * Cleans up by stage: stops exist only while recording, and a flight can run in either stage but
 * the list.
 */
async function close(type: ToolCode): Promise<false> {
  await takeTouches('startTouchAttribute')
  if (type === MAP3D_TOOL_NEWFLY) await OScene.clearRoutStops()
  if (type !== MAP3D_TOOL_FLYLIST) await OScene.flyStop()
  // Nothing here changes action3d, so it still holds the action from before the flight. A failure
  // is ignored, and the data below is emptied all the same.
  if (GLOBAL.action3d) await OScene.setAction(GLOBAL.action3d).catch(() => {})
  ToolbarDispatcher.setData()
  return false
}

/** Fingers steer the camera while one flies, and touch nothing. */
const takeTouches = (listener: 'startMeasure' | 'startTouchAttribute') =>
  OScene.checkoutListener(listener).catch((error: unknown) => console.warn(String(error)))
