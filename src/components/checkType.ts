import { DatasetType } from '@/bridge/EngineBridge'

const vectors: readonly number[] = [
  DatasetType.CAD,
  DatasetType.TEXT,
  DatasetType.LINE,
  DatasetType.REGION,
  DatasetType.POINT,
  DatasetType.TABULAR,
]

export const isVectorDataset = (type: number) => vectors.includes(type)

/**
 * Judges by the ending or by the folder; a text that tells neither is no known kind. Some browsers record their
 * videos as "webm".
 */
export function getMediaTypeByPath(path = ''): 'video' | 'photo' | '' {
  if (/(mp4|mov|avi|wmv|webm)$|.\/video\//i.test(path)) return 'video'
  return /(jpe?g|png|gif|bmp)$|.\/images\//i.test(path) ? 'photo' : ''
}
