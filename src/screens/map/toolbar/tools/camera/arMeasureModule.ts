/*
 * Lists three measurements that all open the same page, which learns from measureType what to
 * measure. They go through openInCamera, so nothing opens unless arHere agrees. Unlike the drawing
 * tools, they hand over neither a target for marks nor a position.
 */
import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import type { MeasureType } from '@/screens/ar/MeasureAreaView'
import { FunctionModule, type ToolbarItem } from '../../FunctionModule'
import { openInCamera } from './openInCamera'

/** Measures in the camera's picture. */
export const arMeasureModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_AR_MEASURE,
    image: getThemeAssets().functionBar.icon_tool_ar_measure,
    getData: () => ({ data: arMeasureData() }),
    action() {
      return this.open()
    },
  })

function arMeasureData(): ToolbarItem[] {
  const texts = words().Map_Main_Menu
  const icons = getThemeAssets().ar.functiontoolbar
  // Gives back a function: `measure('measureLength')` runs while the list is built, and the page
  // opens only when that function is called by the tap.
  const measure = (measureType: MeasureType) => () => openInCamera('MeasureAreaView', { measureType })
  return [
    {
      key: 'arMeasureLength',
      title: texts.MAP_AR_AI_ASSISTANT_MEASURE_LENGTH,
      image: icons.ar_analyst_length,
      action: measure('measureLength'),
    },
    {
      key: 'arMeasureHeitht',
      title: texts.MAP_AR_AI_ASSISTANT_MEASURE_MEASURE_HEIGHT,
      image: icons.ar_measure_height,
      action: measure('arMeasureHeight'),
    },
    {
      key: 'arMeasureArea',
      title: texts.MAP_AR_AI_ASSISTANT_MEASURE_AREA,
      image: icons.ar_analyst_area,
      action: measure('measureArea'),
    },
  ]
}
