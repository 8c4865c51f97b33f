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

/** Forgets what was chosen and set for the open map, and the map itself. */
export const clearMapData = (): Operation => async (dispatch) => {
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
  ]
  for (const operation of empty) await dispatch(operation)
}

/** Forgets all that was known of a map in whose place another one has come. */
export const forgetMap = (): Operation => async (dispatch) => {
  await OMediaCollector.removeMedias().catch((error: unknown) => console.warn(`The photos stay: ${error}`))
  await dispatch(clearMapData())
  await dispatch(setCurrentAttribute())
  await dispatch(setCurrentSymbols())
  await dispatch(clearAttributeHistory())
}

/** Closes the open map and forgets all that was known of it. Its screen stays for another one. */
export const endMap = (): Operation => async (dispatch) => {
  await OMap.removeLegendListener()
  await dispatch(closeMap())
  await dispatch(forgetMap())
}
