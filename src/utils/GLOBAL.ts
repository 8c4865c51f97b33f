import type { ChosenDatasets, LayerRecord, TransformationKind } from '@/bridge/EngineBridge'
import type { ChunkType } from '@/constants/ChunkType'
import type { ThemeType } from '@/constants/ThemeType'
import { isPad } from './screen'

/** What screens share outside the store. A slot is empty until its owner fills it. */
export interface Registry {
  ThemeType?: ThemeType
  /** The window has the room of a tablet. It may lose it while the application runs. */
  readonly isPad: boolean
  /** The layer that is chosen in the store, for what lies below it. */
  currentLayer?: Partial<LayerRecord> & { name: string }
  /** The kind of map module that is open. */
  Type?: ChunkType
  /** Several people work on the open map together. */
  coworkMode?: boolean
  /** The datasets that are being registered, and those that show where they belong. */
  RectifyDatasetInfo?: ChosenDatasets[]
  RectifyReferDatasetInfo?: ChosenDatasets[]
  /** One of the datasets to register mixes shapes and symbols. */
  IsHaveCadDataset?: boolean
  RegistrationArithmeticMode?: TransformationKind
}

export const GLOBAL: Registry = {
  get isPad() {
    return isPad()
  },
}
