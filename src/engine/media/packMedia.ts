import type { FileService } from '@/platform/files/files'
import { mediaFolder } from './mediaFolder'

/** Copies an account's photos and films into a package. Answers the names of those that are gone. */
export async function packMedia(
  files: FileService,
  account: string,
  names: readonly string[],
  folder: string,
): Promise<string[]> {
  const gone: string[] = []
  for (const name of new Set(names)) {
    const path = `${account}/Data/Media/${name}`
    const target = `${folder}/${mediaFolder}/${name}`
    // Other data in the package may have brought it along.
    if (await files.exists(target)) continue
    if (await files.exists(path)) await files.copy(path, target)
    else gone.push(name)
  }
  return gone
}
