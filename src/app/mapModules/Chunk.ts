/*
 * Turns a tap on a tile into navigation to the right screen with the right data. A launcher is
 * built from a plain record and doesn't change afterwards; action() then takes one of three ways:
 * the module's own action if it has no map, the sample scene, or the map view with a workspace and
 * what lies on top of it. On its way it writes to GLOBAL, which other code such as the sample
 * dialog reads, so those values are set before the navigation.
 */
import type { ImageSourcePropType } from 'react-native'
import type { ChunkType } from '@/constants/ChunkType'
import type { BaseMap } from '@/constants/ConstOnline'
import { ConstPath } from '@/constants/ConstPath'
import type { MapViewParams, WorkspaceDataEntry } from '@/screens/map/MapViewParams'
import type { CurrentMap, UserRecord } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { MapType } from './MapType'
import { town } from './town'

export interface ChunkRecord {
  key: ChunkType
  title: string
  moduleImage: ImageSourcePropType
  mapType?: MapType
  defaultMapName?: string
  /**
   * Counts as true when left out; false skips the default map and the town map after it.
   */
  openDefaultMap?: boolean
  /** Answers false when the module can't be opened here; it has told the user. */
  preAction?: () => Promise<boolean>
  baseMapSource?: BaseMap | BaseMap[]
  /** Which dataset of a single base map is shown. */
  baseMapIndex?: number
  isExample?: boolean
  /** What a module without a map does. */
  action?: () => unknown
}

const sampleScene = 'OlympicGreen'

/** The launcher behind one tile of Home. */
export class Chunk {
  static readonly MapType = MapType

  readonly key: ChunkType
  readonly title: string
  readonly moduleImage: ImageSourcePropType
  readonly mapType: MapType
  readonly defaultMapName?: string
  readonly openDefaultMap: boolean
  readonly preAction?: () => Promise<boolean>
  readonly baseMapSource?: BaseMap | BaseMap[]
  readonly baseMapIndex?: number
  readonly isExample: boolean
  readonly #ownAction?: () => unknown

  /**
   * A record without a map type gets the empty text, which makes action() run the record's own
   * action instead of opening a map.
   */
  constructor({ mapType = '', openDefaultMap = true, isExample = false, ...record }: ChunkRecord) {
    this.key = record.key
    this.title = record.title
    this.moduleImage = record.moduleImage
    this.mapType = mapType
    this.defaultMapName = record.defaultMapName
    this.openDefaultMap = openDefaultMap
    this.preAction = record.preAction
    this.baseMapSource = record.baseMapSource
    this.baseMapIndex = record.baseMapIndex
    this.isExample = isExample
    this.#ownAction = record.action
  }

  /** Opens the module: with the map used last, else its default map, else a base map alone. */
  async action(user?: Partial<UserRecord>, latestMap?: CurrentMap): Promise<void> {
    // Only an explicit false stops here; a module without a check goes on.
    if ((await this.preAction?.()) === false) return
    if (this.mapType === '') {
      await this.#ownAction?.()
      return
    }
    // Set before the navigation and only for modules with a map or scene; a module that merely
    // runs its own action leaves the former value.
    GLOBAL.Type = this.key
    if (this.mapType === MapType.SCENE) return openSampleScene(accountFolder(user?.userName))

    const home = await FileTools.appendingHomeDirectory()
    const folder = accountFolder(user?.userName)
    const { CN, EN } = ConstPath.RelativeFilePath.Workspace
    // Any language but CN takes the EN workspace.
    const server = `${home}${folder}${GLOBAL.language === 'CN' ? CN : EN}`
    const params: MapViewParams = {
      wsData: [{ type: 'Workspace', DSParams: { server } }, ...(await this.#onTop(folder, latestMap))],
      mapTitle: this.title,
      isExample: this.isExample,
    }
    if (GLOBAL.coworkMode)
      NavigationService.navigate('CoworkMapStack', { screen: 'MapView', params, pop: true })
    else NavigationService.navigate('MapView', params)
  }

  /**
   * Finds what is laid over the workspace: exactly one saved map if its file exists, otherwise the
   * base maps.
   */
  async #onTop(folder: string, latestMap?: CurrentMap): Promise<WorkspaceDataEntry[]> {
    const baseMaps = this.#baseMaps()
    // Counted even if a saved map is shown in the end, so it tells what the module has, not what
    // is on the screen.
    GLOBAL.BaseMapSize = baseMaps.length
    // The record of the last map can outlive its file, so the file is looked up before it is
    // trusted to open.
    if (latestMap?.path && (await FileTools.fileIsExistInHomeDirectory(latestMap.path)))
      return [{ ...latestMap, type: 'Map', path: latestMap.path, name: latestMap.name ?? '' }]

    // The town map stands in when the default map's file is missing. A module without a default
    // map name tries neither.
    const usual = this.openDefaultMap && this.defaultMapName ? [this.defaultMapName, town.mapName] : []
    for (const name of usual) {
      const path = `${folder}${ConstPath.RelativePath.Map}${name}.xml`
      if (await FileTools.fileIsExist(path)) return [{ type: 'Map', path, name }]
    }
    // Empty for a module without a base map; then the workspace is passed on alone.
    return baseMaps
  }

  #baseMaps(): BaseMap[] {
    const source = this.baseMapSource
    // A list is handed on as it is, so baseMapIndex has no effect on it.
    if (!source || Array.isArray(source)) return source ?? []
    // Copied, because the source may be a shared constant. An index of 0 counts as given: with
    // baseMapIndex 0 and a layerIndex of 2 in the source, the result is 0.
    return [{ ...source, layerIndex: this.baseMapIndex ?? source.layerIndex }]
  }
}

/** The account may have deleted it. */
async function openSampleScene(account: string): Promise<void> {
  // Without the file the 3D screen still opens, only with no scene named.
  const isThere = await FileTools.fileIsExist(`${account}${ConstPath.RelativePath.Scene}${sampleScene}.pxp`)
  NavigationService.navigate('Map3D', isThere ? { name: sampleScene } : {})
}
