import { type GestureEvent, type GestureHandlers, OMap } from '@/bridge/EngineBridge'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { succeeds } from '@/utils/whyFailed'
import { stationTaps } from '../analysis/stationTaps'
import { ToolbarDispatcher } from './toolbar/ToolbarDispatcher'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** What the next tap on the map means; the active tool says it. */
    TouchType?: TouchType
  }
}

/** A tap counts after so many milliseconds, unless a second one follows. */
const doubleTap = 200

/** What a tap does while a tool waits for it. Where nothing stands, it does nothing. */
const tools: Partial<Record<TouchType, (event: GestureEvent) => void>> = {
  [TouchType.MAP_MARKS_TAGGING]: writeText,
  [TouchType.ANIMATION_WAY]: ({ screenPoint }) => void OMap.addAnimationWayPoint(screenPoint, true),
  [TouchType.MAP_TOPO_SPLIT_BY_POINT]: tellTool,
  [TouchType.MAP_TOPO_EXTEND_LINE]: tellTool,
  [TouchType.MAP_TOPO_TRIM_LINE]: tellTool,
  ...stationTaps,
  [TouchType.MAP_SELECT_POINT]: ({ LLPoint }) => GLOBAL.datumPicking?.choose(LLPoint),
  [TouchType.NAVIGATION_TOUCH_BEGIN]: ({ LLPoint }) => chooseRouteEnd(true, LLPoint),
  [TouchType.NAVIGATION_TOUCH_END]: ({ LLPoint }) => chooseRouteEnd(false, LLPoint),
}

/** Hands each tap on the map to the tool that waits for it. With no tool at work, `toggleChrome` gets it. */
export function mapTaps(toggleChrome: () => void): GestureHandlers {
  let waiting: ReturnType<typeof setTimeout> | undefined
  let hasCounted = false
  return {
    singleTapHandler(event) {
      hasCounted = false
      const kind = GLOBAL.TouchType ?? TouchType.NORMAL
      if (kind !== TouchType.NORMAL) return tools[kind]?.(event)
      // Found places keep what is around the map away; their list makes room for it.
      if (GLOBAL.PoiInfoContainer?.state.isShown) return GLOBAL.PoiInfoContainer.fold()
      clearTimeout(waiting)
      waiting = setTimeout(() => {
        hasCounted = true
        toggleChrome()
      }, doubleTap)
    },
    doubleTapHandler() {
      clearTimeout(waiting)
      // A slow double tap zooms as well, and changes nothing around the map either.
      if (hasCounted) toggleChrome()
      hasCounted = false
    },
    longPressHandler() {},
  }
}

function tellTool({ screenPoint }: GestureEvent): void {
  void ToolbarDispatcher.getData().actions?.mapTouched?.(screenPoint)
}

function chooseRouteEnd(isStart: boolean, { x, y }: GestureEvent['LLPoint']): void {
  Object.assign(GLOBAL, isStart ? { STARTX: x, STARTY: y } : { ENDX: x, ENDY: y })
  void (isStart ? OMap.getStartPoint : OMap.getEndPoint)(x, y, false)
}

/** Asks for a text and puts it where the map was touched. */
function writeText({ screenPoint }: GestureEvent): void {
  NavigationService.navigate('InputPage', {
    headerTitle: words().Map_Main_Menu.TOOLS_NAME,
    type: 'note',
    async cb(text: string) {
      const { datasourceAlias = '', datasetName = '' } = store.getState().layers.currentLayer
      if (!text) return
      const { x, y } = screenPoint
      const writing = OMap.addTextRecordset(datasourceAlias, datasetName, text, x, y)
      if (!(await succeeds(writing, words().Prompt.SAVE_FAILED))) return
      NavigationService.goBack('InputPage')
    },
    backcb: () => NavigationService.goBack(),
  })
}
