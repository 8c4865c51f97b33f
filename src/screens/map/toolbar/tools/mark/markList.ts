/*
 * Builds the list of marks that can be drawn, turns off what the current layer can't take, and
 * starts the drawing when an entry is tapped. markList takes the layer from the store and asks the
 * media collector whether it is a tour. A tap runs the draw of its kind: shapes first prepare the
 * engine and then open their bar, while a text only opens a bar with a touch type of its own.
 */
import { getToolAssets } from '@/assets'
import { Action, OMap, OMediaCollector } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { TouchType } from '@/constants/TouchType'
import { type LanguagePack, words } from '@/language'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { store } from '@/store'
import type { ToolbarItem } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { userName } from '../start/account'
import { sayWhereMarksGo } from './layerForMarks'
import { selectMark } from './selectMark'

/**
 * Title and image are keys, not the text and the picture, so both are looked up when the list is
 * built.
 */
interface Kind {
  key: string
  title: keyof LanguagePack['Map_Main_Menu']
  image: keyof ReturnType<typeof getToolAssets>['mark']
  /** Besides layers of marks and drawings, which take everything. */
  layer: string
  /**
   * Receives the translated title, which the strip shows as the way the mark is made.
   */
  draw(title: string): unknown
}

/**
 * Binds the engine's action when the table is built, but reads the layer at the tap, so a layer
 * chosen in between counts. If an engine call rejects, the bar doesn't open.
 */
const draw = (action: number) => async (title: string) => {
  // Every step is kept on the device, with the layer that it is for.
  await OMap.setTaggingGrid(store.getState().layers.currentLayer.name ?? '', userName())
  await OMap.setAction(action)
  await open(ConstToolType.MAP_MARKS_DRAW, title)
}

/** Each tap on the map asks for a text. */
const write = (title: string) => open(ConstToolType.MAP_MARKS_DRAW_TEXT, title, TouchType.MAP_MARKS_TAGGING)

/**
 * The same code goes to the strip and to the toolbar, which ties the message to the bar that is
 * opened. Shapes pass no touch type.
 */
async function open(type: string, title: string, touchType?: TouchType): Promise<void> {
  const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
  sayWhereMarksGo(type, title)
  showFullMap?.(true)
  await setToolbarVisible?.(true, type, { isFullScreen: false, touchType })
}

/**
 * The list keeps this order. The calls of draw run while the module loads, so draw and write must
 * stand above the table; open is hoisted and may stand anywhere.
 */
const kinds: readonly Kind[] = [
  {
    key: 'POINT',
    title: 'TOOLS_CREATE_POINT',
    image: 'point',
    layer: 'POINTLAYER',
    draw: draw(Action.CREATEPOINT),
  },
  {
    key: 'WORDS',
    title: 'TOOLS_CREATE_TEXT',
    image: 'text',
    layer: 'TEXTLAYER',
    draw: write,
  },
  {
    key: 'POINTLINE',
    title: 'DOT_LINE',
    image: 'dotLine',
    layer: 'LINELAYER',
    draw: draw(Action.CREATEPOLYLINE),
  },
  {
    key: 'FREELINE',
    title: 'FREE_LINE',
    image: 'freeLine',
    layer: 'LINELAYER',
    draw: draw(Action.FREEDRAW),
  },
  {
    key: 'POINTCOVER',
    title: 'DOT_REGION',
    image: 'dotRegion',
    layer: 'REGIONLAYER',
    draw: draw(Action.CREATEPOLYGON),
  },
  {
    key: 'FREECOVER',
    title: 'FREE_REGION',
    image: 'freeRegion',
    layer: 'REGIONLAYER',
    draw: draw(Action.DRAWPLOYGON),
  },
]

/** What can be drawn on the current layer, and the way to the marks that are there. */
export async function markList(): Promise<ToolbarItem[]> {
  const { currentLayer } = store.getState().layers
  const layer = LayerUtils.getLayerType(currentLayer)
  const takesAll = layer === 'TAGGINGLAYER' || layer === 'CADLAYER'
  // A layer without a type is not asked about.
  const isTour = layer !== '' && (await isTourLayer(currentLayer.name ?? ''))
  const texts = words().Map_Main_Menu
  const items = kinds.map((kind): ToolbarItem => {
    const isHeat = kind.layer === 'POINTLAYER' && Boolean(currentLayer.isHeatmap)
    // On a line layer that is no tour, both line kinds stay on and the other four are off. On a
    // tour all six are off, and a heat map turns off points even where the layer would take them.
    const isOff = isTour || isHeat || !(takesAll || layer === kind.layer)
    return {
      key: kind.key,
      title: texts[kind.title],
      image: getToolAssets().mark[kind.image],
      size: 'large',
      disable: isOff ? words().Application.LAYER_TAKES_NONE : undefined,
      action: () => kind.draw(texts[kind.title]),
    }
  })
  // This entry has no disable, so marks can be picked even where nothing can be drawn.
  const edit = { key: 'showEditLabel', title: texts.OBJ_EDIT, image: getToolAssets().mark.edit }
  return [...items, { ...edit, size: 'large', action: selectMark }]
}

/** A layer that has gone is no tour. */
const isTourLayer = (name: string) => OMediaCollector.isTourLayer(name).catch(() => false)
