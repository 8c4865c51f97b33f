import { getToolAssets, type Picture } from '@/assets'
import type { LanguagePack } from '@/language'
import type { SceneLayer } from '@/store'

/** What can be done with a layer of a scene. */
export type SceneCommand =
  'scaleToLayer' | 'setLayerSelect' | 'addImage' | 'addTerrain' | 'remove' | 'switchBase'

export interface SceneMenuEntry {
  command: SceneCommand
  title: keyof LanguagePack['Map_Layer']
  image: Picture
}

/** The lowest pictures, which a scene can change and never lacks. */
export const isBase = ({ name }: { name: string }) => ['World', 'TianDiTu', 'BingMap'].includes(name)

/** Stands where a scene has no terrain. */
export const isPlaceholder = ({ name }: SceneLayer) => name === 'cache'

export function sceneMenu(layer: SceneLayer): SceneMenuEntry[] {
  const { start, layer: icons } = getToolAssets()
  const see = { command: 'scaleToLayer', title: 'SCALE_TO_CURRENT_LAYER', image: icons.fullExtent } as const
  const remove = { command: 'remove', title: 'REMOVE_THE_CURRENT_LAYER', image: icons.remove } as const
  const addImage = { command: 'addImage', title: 'ADD_A_IMAGE_LAYER', image: start.create } as const
  const addTerrain = { command: 'addTerrain', title: 'ADD_A_TERRAIN_LAYER', image: start.create } as const
  if (isBase(layer))
    return [addImage, { command: 'switchBase', title: 'BASEMAP_SWITH', image: icons.switchBaseMap }]

  const add = { IMAGEFILE: addImage, Terrain: addTerrain }[layer.type]
  if (add) return isPlaceholder(layer) ? [add] : [see, add, remove]
  // The words name what a tap brings, the picture what is.
  return layer.selectable
    ? [see, { command: 'setLayerSelect', title: 'NOT_OPTIONAL', image: icons.selectable }, remove]
    : [see, { command: 'setLayerSelect', title: 'OPTIONAL', image: icons.notSelectable }, remove]
}
