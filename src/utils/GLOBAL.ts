import type { LayerRecord } from '@/bridge/EngineBridge'
import type { ChunkType } from '@/constants/ChunkType'
import type { ThemeType } from '@/constants/ThemeType'

/** What screens share outside the store. A slot is empty until its owner fills it. */
export interface Registry {
  ThemeType?: ThemeType
  isPad?: boolean
  /** The layer that is chosen in the store, for what lies below it. */
  currentLayer?: Partial<LayerRecord> & { name: string }
  /** The kind of map module that is open. */
  Type?: ChunkType
  /** Several people work on the open map together. */
  coworkMode?: boolean
}

export const GLOBAL: Registry = {}
