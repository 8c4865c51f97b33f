import { DatasetType } from '@/bridge/EngineBridge'

/** Kinds of dataset that take what is collected. */
export const collectable: readonly unknown[] = [
  DatasetType.POINT,
  DatasetType.LINE,
  DatasetType.REGION,
  DatasetType.CAD,
]
