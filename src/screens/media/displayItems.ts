import { OMediaCollector } from '@/bridge/EngineBridge'
import { getMediaTypeByPath } from '@/components/checkType'
import type { DisplayItem } from './MediaGridItem'

/** What a page shows of each file. A film that can't be read shows without its length. */
export async function displayItems(paths: readonly string[]): Promise<DisplayItem[]> {
  const items: DisplayItem[] = []
  for (const path of paths) {
    const uri = path.replace(/^file:\/\//, '')
    const type = getMediaTypeByPath(uri)
    const info = type === 'video' ? await OMediaCollector.getVideoInfo(uri).catch(() => undefined) : undefined
    items.push({ uri, type, duration: info?.duration })
  }
  return items
}

/** The files with others added, each once and in their order. */
export const withFiles = (
  paths: readonly string[],
  added: readonly (string | { path?: string; uri?: string })[],
): string[] => {
  const pathOf = (file: (typeof added)[number]) =>
    (typeof file === 'string' ? file : (file.path ?? file.uri ?? '')).replace(/^file:\/\//, '')
  return [...new Set([...paths, ...added.map(pathOf)])].filter(Boolean)
}
