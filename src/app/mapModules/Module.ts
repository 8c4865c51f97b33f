import type { ChunkType } from '@/constants/ChunkType'
import { MapTabs } from '@/constants/MapTabs'
import { platform } from '@/platform/platform'
import type { MapFunction, MapWays } from '@/screens/map/mapModule'
import { Chunk, type ChunkRecord } from './Chunk'
import { MapType } from './MapType'

/** A sample map that the online service offers. Without a map name the map is called like the file. */
export interface SampleEntry {
  name?: string
  mapName?: string
  name_ios?: string
  mapName_ios?: string
  name_android?: string
  mapName_android?: string
  DEFAULT?: SampleEntry
}

export interface Sample {
  name: string
  mapName: string
}

const languages = ['AR', 'CN', 'EN', 'FR', 'JA', 'TR', 'DEFAULT'] as const

export type Samples = { readonly [code in (typeof languages)[number]]?: SampleEntry | readonly SampleEntry[] }

export interface ModuleRecord {
  key: ChunkType
  mapType?: MapType
  example?: Samples
  /** The functions of the map's toolbar, in order. */
  functionModules?: (() => Promise<MapFunction>)[]
  ways?: MapWays
  tabModules?: MapTabs[]
}

const usualTabs: Record<MapType, MapTabs[]> = {
  MAP: [MapTabs.MapView, MapTabs.LayerManager, MapTabs.LayerAttribute, MapTabs.MapSetting],
  SCENE: [MapTabs.Scene, MapTabs.Layer3DManager, MapTabs.LayerAttribute3D, MapTabs.Map3DSetting],
  '': [],
}

/** What one kind of map module is, for as long as the application runs. */
export abstract class Module {
  static readonly MapType = MapType

  readonly key: ChunkType
  readonly mapType: MapType
  readonly example: Samples
  readonly functionModules: (() => Promise<MapFunction>)[]
  readonly ways: MapWays
  readonly tabModules: MapTabs[]
  /** The launcher that was made last. */
  chunk?: Chunk

  constructor({ key, mapType = '', example = {}, functionModules = [], ways = {}, ...record }: ModuleRecord) {
    this.key = key
    this.mapType = mapType
    this.example = example
    this.functionModules = functionModules
    this.ways = ways
    this.tabModules = record.tabModules?.length ? record.tabModules : usualTabs[mapType]
  }

  /** The launcher behind the module's tile, in that language. */
  abstract getChunk(language: string): Chunk

  createChunk(_language: string, record: ChunkRecord): Chunk {
    this.chunk = new Chunk(record)
    return this.chunk
  }

  /** The sample maps for a language. */
  getExampleName(language = ''): Sample[] {
    const code = languages.find((known) => known === language) ?? 'DEFAULT'
    const entries = this.example[code] ?? this.example.DEFAULT ?? []
    return [entries].flat().map((entry) => sampleOf(entry))
  }
}

function sampleOf(entry: SampleEntry): Sample {
  const { name = '', mapName = name } =
    platform.os === 'ios' && entry.name_ios
      ? { name: entry.name_ios, mapName: entry.mapName_ios }
      : platform.os === 'android' && entry.name_android
        ? { name: entry.name_android, mapName: entry.mapName_android }
        : entry
  return name || !entry.DEFAULT ? { name, mapName } : sampleOf(entry.DEFAULT)
}
