/*
 * Builds the base maps to choose from, each with an action that opens it through `OpenData`. The
 * language at the moment of the call decides whether the Google maps are among them and which
 * names go with two of the Tianditu maps. The Tianditu actions ask about names first, so nothing
 * opens before the user has answered.
 */
import { getLayerIconByType, type Picture } from '@/assets'
import { DatasetType } from '@/bridge/EngineBridge'
import { isNamed } from '@/bridge/engine'
import { type BaseMap, ConstOnline } from '@/constants/ConstOnline'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { OpenData } from './baseMaps'

export interface BaseMapItem {
  title: string
  /** Changes the base map and calls back when it has changed. */
  action: (done?: () => void) => void
  data: never[]
  image: Picture
  /** Somebody has said where its tiles are. */
  isNamed: boolean
  type: number
  themeType: -1
}

/** The base maps that the layer manager offers. */
export function layerManagerData(): BaseMapItem[] {
  const isChinese = GLOBAL.language === 'CN'
  const { Google, BingMap, tianditu, tiandituImg, tiandituTer } = ConstOnline
  const names = isChinese ? ConstOnline.tiandituCN : ConstOnline.tiandituEN
  const imageNames = isChinese ? ConstOnline.tiandituImgCN : ConstOnline.tiandituImgEN
  const texts = words().Application
  const { GOOGLE_ROADMAP, GOOGLE_SATELLITE, GOOGLE_TERRAIN, GOOGLE_HYBRID } = texts
  // The place in this list is also the layer index for `OpenData`, so the order matters:
  // GOOGLE_TERRAIN stands third and opens layer 2.
  const google = [GOOGLE_ROADMAP, GOOGLE_SATELLITE, GOOGLE_TERRAIN, GOOGLE_HYBRID].map((title, index) =>
    baseMapItem(title, Google, (done) => OpenData(Google, index, done), index),
  )
  return [
    ...(isChinese ? [] : google),
    baseMapItem(texts.BING_MAPS, BingMap, (done) => OpenData(BingMap, 0, done)),
    baseMapItem(texts.TIANDITU, tianditu, (done) => askForNames(tianditu, names, done)),
    baseMapItem(texts.TIANDITU_IMAGE, tiandituImg, (done) => askForNames(tiandituImg, imageNames, done)),
    baseMapItem(texts.TIANDITU_TERRAIN, tiandituTer, (done) =>
      askForNames(tiandituTer, ConstOnline.tiandituTerCN, done),
    ),
  ]
}

export function baseMapItem(
  title: string,
  { DSParams, layerIndex }: BaseMap,
  action: BaseMapItem['action'],
  index = layerIndex,
): BaseMapItem {
  const type = DatasetType.IMAGE
  // Google's four entries share one `BaseMap` and pass an index of their own; the others are
  // looked up by the map's `layerIndex`.
  const named = isNamed(DSParams, index)
  return { title, action, data: [], image: getLayerIconByType(type), isNamed: named, type, themeType: -1 }
}

/** Some maps come without names on them, which are a layer of their own. */
function askForNames(map: BaseMap, names: BaseMap, done?: () => void): void {
  const { Map_Layer, Prompt } = words()
  GLOBAL.SimpleDialog?.set({
    text: Map_Layer.IS_ADD_NOTATION_LAYER,
    confirmText: Prompt.YES,
    cancelText: Prompt.NO,
    // Names and map go to `OpenData` as one list, the names ahead; `done` is handed on with either
    // answer.
    confirmAction: () => void OpenData([names, map], 0, done),
    cancelAction: () => void OpenData(map, 0, done),
  })
  GLOBAL.SimpleDialog?.setVisible(true)
}
