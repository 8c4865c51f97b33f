import { OMap, OMediaCollector } from '@/bridge/EngineBridge'
import type { Operation } from './Operation'
import { setAnalystParams } from './slices/analyst'
import { setCollectionInfo } from './slices/collection'
import {
  clearAttributeHistory,
  setCurrentAttribute,
  setCurrentLayer,
  setEditLayer,
  setSelection,
} from './slices/layers'
import { closeMap, setCurrentMap } from './slices/map'
import { setMapSetting } from './slices/setting'
import { setCurrentSymbols } from './slices/symbol'
import { setCurrentTemplateInfo, setCurrentTemplateList, setTemplate } from './slices/template'

/** Closes the open map and forgets all that was known of it. Its screen stays for another one. */
export const endMap = (): Operation => async (dispatch) => {
  await OMap.removeLegendListener()
  await dispatch(closeMap())
  await OMediaCollector.removeMedias().catch((error: unknown) => console.warn(`The photos stay: ${error}`))
  const empty = [
    setEditLayer(),
    setSelection(),
    setMapSetting(),
    setAnalystParams(),
    setCollectionInfo(),
    setCurrentTemplateInfo(),
    setCurrentTemplateList(),
    setTemplate(),
    setCurrentMap(),
    setCurrentLayer(),
    setCurrentAttribute(),
    setCurrentSymbols(),
  ]
  for (const operation of empty) await dispatch(operation)
  await dispatch(clearAttributeHistory())
}
