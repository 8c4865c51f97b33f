import type { FileService } from '@/platform/files/files'
import { sameBytes } from '@/platform/files/sameBytes'
import { uniqueName } from '@/platform/files/uniqueName'
import type { Remote } from '@/platform/worker/channel'
import { allFeatures } from '../data/allFeatures'
import type { DataService } from '../data/types'
import { filesOfDataset } from './filesOfData'
import { fileNames, storedNames } from './mediaFields'
import { mediaFolder } from './mediaFolder'

/** What the photos and films of a package are called in an account, by their names in the package. */
export type MediaNames = ReadonlyMap<string, string>

/**
 * Puts the photos and films of a package beside those of an account. One that only bears the same name stays there. With
 * `side` they wait in that folder to be moved to the account.
 */
export async function takeMedia(
  files: FileService,
  folder: string,
  account: string,
  side = account,
): Promise<MediaNames> {
  const from = `${folder}/${mediaFolder}`
  const names = new Map<string, string>()
  if (!(await files.exists(from))) return names
  for (const { name, path } of await files.list(from)) {
    const present = `${account}/Data/Media/${name}`
    const isTaken = await files.exists(present)
    const isSame = isTaken && (await sameBytes(files, path, present))
    const own = isTaken && !isSame ? uniqueName(name) : name
    if (!isSame) await files.copy(path, `${side}/Data/Media/${own}`)
    names.set(name, own)
  }
  return names
}

/** Has the objects of an open datasource that has just come name their photos and films as these are called here. */
export async function followMedia(
  data: Remote<DataService>,
  path: string,
  names: MediaNames,
  datasets?: readonly string[],
): Promise<void> {
  if ([...names].every(([name, own]) => name === own)) return
  const all = (await data.datasource(path)).datasets.map(({ name }) => name)
  for (const dataset of datasets ?? all) {
    const ref = { path, dataset }
    if (!(await filesOfDataset(data, ref)).some((name) => (names.get(name) ?? name) !== name)) continue
    for (const { id, values } of await allFeatures(data, ref, "MediaFilePaths <> ''")) {
      const before = fileNames(values.MediaFilePaths)
      const own = before.map((name) => names.get(name) ?? name)
      if (String(own) !== String(before)) await data.setValues(ref, id, { MediaFilePaths: storedNames(own) })
    }
  }
}
