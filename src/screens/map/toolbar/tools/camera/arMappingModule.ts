/*
 * Offers four tools that collect in the camera's picture: the scene form starts at a datum point,
 * and the other three go through `draw`. That one needs arHere to agree, then a target for the
 * marks, then a position, and gives up without opening the page if the first or the last is
 * lacking.
 */
import { getThemeAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { arHere } from '@/screens/ar/arHere'
import type { MeasureType } from '@/screens/ar/MeasureAreaView'
import { tellNoPosition } from '@/screens/map/locate'
import { GLOBAL } from '@/utils/GLOBAL'
import { FunctionModule, type ToolbarItem } from '../../FunctionModule'
import { openAtDatum, openWithCamera } from './openInCamera'
import { taggingTarget } from './taggingTarget'

/** Draws in the camera's picture into the user's marks, and records walks. */
export const arMappingModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_AR_MAPPING,
    image: getThemeAssets().functionBar.icon_tool_ar_mapping,
    getData: () => ({ data: arMappingData() }),
    action() {
      return this.open()
    },
  })

function arMappingData(): ToolbarItem[] {
  const texts = words().Map_Main_Menu
  const icons = getThemeAssets().ar.functiontoolbar
  return [
    {
      key: 'collectSceneForm',
      title: texts.MAP_AR_AI_ASSISTANT_SCENE_FORM_COLLECT,
      image: icons.rightbar_ai_poi_light,
      action: () => openAtDatum('arCollectSceneForm'),
    },
    {
      key: 'arDrawPoint',
      title: texts.MAP_AR_AI_ASSISTANT_MEASURE_DRAW_POINT,
      image: icons.ar_draw_point,
      action: () => draw('arDrawPoint'),
    },
    {
      key: 'arDrawLine',
      title: texts.MAP_AR_AI_ASSISTANT_MEASURE_DRAW_LINE,
      image: icons.ar_draw_line,
      // The item is called 'arDrawLine' in the list, but the page is given 'drawLine'.
      action: () => draw('drawLine'),
    },
    {
      key: 'arDrawArea',
      title: texts.MAP_AR_AI_ASSISTANT_MEASURE_DRAW_AREA,
      image: icons.ar_draw_area,
      action: () => draw('arDrawArea'),
    },
  ]
}

/** What is drawn lies where the device is, so nobody begins without a position. */
async function draw(measureType: MeasureType): Promise<void> {
  // Stands before taggingTarget, which may create a dataset: a refusal here leaves the user's data
  // as they were.
  if (!(await arHere())) return
  const target = await taggingTarget()
  // A failure goes to tellNoPosition. If nothing comes back from it, drawing ends while the
  // toolbar is still open.
  const place = await OMap.getCurrentLocation().catch(tellNoPosition)
  if (!place) return
  // x is the longitude and y the latitude: 8 degrees east and 47 north give { x: 8, y: 47 }.
  const given = { ...target, point: { x: place.longitude, y: place.latitude }, measureType }
  // The page gets this same object. It is stored first, so it is in place when the page opens.
  GLOBAL.MeasureCollectData = given
  await openWithCamera('MeasureAreaView', given)
}
