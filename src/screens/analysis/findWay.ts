import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { setAnalystParams, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { AnalystTools } from './AnalystTools'

/** Looks for a way between the stations on the map, in place of the last one, and says how that went. */
export async function findWay(type: string | number): Promise<void> {
  const { language } = GLOBAL
  try {
    await AnalystTools.clearRoutes(type)
    const found = await AnalystTools.analyst(type)
    const isFound = Boolean(found?.edges.length)
    // Whether two nodes hang together can only be told of two.
    if (type === ConstToolType.MAP_ANALYSIS_CONNECTIVITY_ANALYSIS && !isFound && (found?.stations ?? 0) < 2) {
      GLOBAL.bubblePane?.addBubble({ title: words().Application.TWO_PLACES_FIRST, type: 'error' })
      return
    }
    if (isFound) await store.dispatch(setAnalystParams())
    AnalystTools.showMsg(type, isFound, language)
  } catch (error) {
    console.warn(`No way can be looked for: ${error}`)
    AnalystTools.showMsg('', false, language)
  }
}
