import type { FileService } from '@/platform/files/files'
import { cleanPath, lastName, parentFolder } from '@/platform/files/path'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { readTileCache } from '../data/tileCache'
import { damaged } from '../document/xml'

/**
 * Copies a map cache, by the path of its index, into a new folder: the index and the levels that it names, and nothing else
 * that may lie beside them. Rejects for one that can't be shown.
 */
export async function importMapCache(files: FileService, path: string, target: string): Promise<true> {
  const index = cleanPath(path)
  const { levels } = readTileCache(await files.readText(index))
  const side = `${unfinishedFolder}/cache-${crypto.randomUUID()}`
  try {
    await files.copy(index, `${side}/${lastName(index)}`)
    for (const { folder } of levels) {
      const tiles = `${parentFolder(index)}/${folder}`
      if (!(await files.isDirectory(tiles))) throw damaged(`its level ${folder} is missing`)
      await files.copy(tiles, `${side}/${folder}`)
    }
    await files.move(side, cleanPath(target))
    return true
  } finally {
    await files.remove(side).catch(() => {})
  }
}
