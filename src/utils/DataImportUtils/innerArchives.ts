import { filled, words } from '@/language'
import type { FileEntry } from '@/platform/files/DeviceFiles'
import { files } from '@/platform/files/files'
import { extension, isInside } from '@/platform/files/path'
import { isolated } from '../isolated'
import type { ExternalDataItem } from './externalData'

const endings = ['zip', '7z', 'rar', 'tar', 'gz', 'tgz', 'bz2', 'xz']

/** The archives in what was an archive itself, but for those that belong to what was found there. */
export async function innerArchives(
  unpacked: string,
  found: readonly ExternalDataItem[],
): Promise<FileEntry[]> {
  const taken = found.flatMap(({ filePath, relatedFiles = [] }) => [filePath, ...relatedFiles])
  return (await files.listDeep(unpacked)).filter(
    ({ name, path, isDirectory }) =>
      !isDirectory && endings.includes(extension(name)) && !taken.some((each) => isInside(path, each)),
  )
}

/** Nobody unpacks them, so the user hears of it. */
export const notUnpacked = (names: readonly string[]): string =>
  filled(words().Application.ARCHIVES_INSIDE, { names: names.map(isolated).join(', ') })
