import { getThemeAssets } from '@/assets'
import { type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { MultiPicker } from '@/components'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { setScaleLimits } from '@/screens/layers/setScaleLimits'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { FunctionModule, type ToolbarContent, type ToolCode, type ToolHooks } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { OwnScale } from './OwnScale'
import { type ScaleChoice, scaleChoices } from './scaleChoices'

const { MAP_LAYER_VISIBLE_SCALE, MAP_LAYER_VISIBLE_USER_DEFINE } = ConstToolType

type Limit = 'min' | 'max'

/** Scales are the N of 1:N. */
interface Notes {
  layerData: LayerRecord
  /** Of the map when the tool was opened. */
  preScale: number
  /** The user's own scales, as far as there are any. */
  min: number
  max: number
  /** The limit that gets a scale of the user's own. */
  currentType: Limit
}

const notes = () => ToolbarDispatcher.getData<Notes>()

/** Sets between which scales a layer shows. The list of layers opens it, and notes which layer it is about. */
export const layerVisibleScaleModule = () =>
  new FunctionModule({
    type: MAP_LAYER_VISIBLE_SCALE,
    image: getThemeAssets().functionBar.icon_tool_mark,
    getData: contentFor,
    actions: scaleAction,
    getToolbarSize: (container, orientation) =>
      container === 'multiPicker' ? undefined : { height: orientation.startsWith('LANDSCAPE') ? 260 : 108 },
  })

async function contentFor(type: ToolCode): Promise<ToolbarContent> {
  const { LAYERS_MINIMUM, LAYERS_MAXIMUM, LAYER_NONE } = words().Map_Layer
  const { layerData, currentType = 'min' } = notes()
  const titles = { min: LAYERS_MINIMUM, max: LAYERS_MAXIMUM }
  if (type === MAP_LAYER_VISIBLE_USER_DEFINE) {
    const scale = Number(await OMap.getMapScale())
    return {
      data: [],
      buttons: [ToolbarBtnType.CANCEL, ToolbarBtnType.TOOLBAR_COMMIT],
      customView: () => <OwnScale title={titles[currentType]} scale={scale} />,
    }
  }
  const path = layerData?.path ?? ''
  const columns = [
    column('min', titles.min, scaleChoices(await OMap.getMinVisibleScale(path), '0')),
    column('max', titles.max, scaleChoices(await OMap.getMaxVisibleScale(path), LAYER_NONE)),
  ]
  return {
    data: [],
    buttons: [],
    customView: () => (
      <MultiPicker
        popData={columns}
        currentPopData={{ key: titles[currentType] }}
        viewableItems={3}
        confirm={(chosen) => void GLOBAL.toolBox?.tap('confirm', () => setLimits(chosen))}
        cancel={() => void GLOBAL.toolBox?.cancel()}
        onRightSelect={({ type }) => type && void defineScale(type)}
      />
    ),
  }
}

interface LimitChoice extends ScaleChoice {
  /** The user's own scale for this limit. */
  type?: Limit
}

interface Column {
  key: string
  children: LimitChoice[]
  initItem: LimitChoice
  selectedItem?: LimitChoice
}

function column(type: Limit, key: string, { choices, present }: ReturnType<typeof scaleChoices>): Column {
  const value = notes()[type] ?? 0
  const own: LimitChoice = { key: words().Map_Layer.LAYERS_UER_DEFINE, value, type }
  const start = value ? own : present
  return { key, children: [own, ...choices], initItem: start, selectedItem: start }
}

const showLimits = async () =>
  GLOBAL.toolBox?.setVisible(true, MAP_LAYER_VISIBLE_SCALE, {
    containerType: 'multiPicker',
    isFullScreen: false,
  })

/** A wheel tells of the same choice when the finger leaves it and when it rests. */
async function defineScale(currentType: Limit): Promise<void> {
  if (GLOBAL.toolBox?.state.type !== MAP_LAYER_VISIBLE_SCALE) return
  ToolbarDispatcher.addData<Partial<Notes>>({ currentType })
  await GLOBAL.toolBox.setVisible(true, MAP_LAYER_VISIBLE_USER_DEFINE, { isFullScreen: false })
}

async function setLimits(chosen: readonly Column[]) {
  const [min = 0, max = 0] = chosen.map(({ selectedItem }) => selectedItem?.value)
  if (!(await setScaleLimits(notes().layerData?.path ?? '', min, max))) return
  await giveScaleBack()
  GLOBAL.toolBox?.close()
}

async function giveScaleBack(): Promise<void> {
  const { preScale } = notes()
  if (preScale) await OMap.setMapScale(1 / preScale)
}

const scaleAction: ToolHooks = {
  /** The map's scale becomes the user's own. */
  async commit() {
    const { currentType = 'min' } = notes()
    ToolbarDispatcher.addData<Partial<Notes>>({ [currentType]: Number(await OMap.getMapScale()) })
    await showLimits()
  },
  async close(type) {
    if (type === MAP_LAYER_VISIBLE_USER_DEFINE) return showLimits()
    await giveScaleBack()
    // When the map goes, its toolbar is gone first, and there is nothing to return to.
    if (GLOBAL.toolBox) NavigationService.navigate('LayerManager')
    return false
  },
}
