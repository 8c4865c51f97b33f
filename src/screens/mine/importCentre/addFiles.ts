import { belongsTo } from '@/platform/files/belongsTo'
import { takeIn } from '@/platform/files/doors'
import { files } from '@/platform/files/files'
import { extension, lastName } from '@/platform/files/path'
import { safeName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { innerArchives } from '@/utils/DataImportUtils/innerArchives'
import { FileTools } from '@/utils/FileTools'

/** Names of what didn't come in. */
export interface LeftOut {
  /** What nobody could import. */
  useless: string[]
  /** Archives within others. */
  inside: string[]
  /** Archives that can't be unpacked. */
  failed: { name: string; error: unknown }[]
}

/**
 * Puts files from outside where imports are looked for, archives unpacked. What nobody could import has no place there,
 * since no list would show it and nobody could delete it.
 */
export async function addFiles(chosen: File[], folder: string): Promise<LeftOut> {
  const side = `${unfinishedFolder}/added-${crypto.randomUUID()}`
  const isArchive = ({ name }: File) => extension(name) === 'zip'
  const plain = chosen.filter((file) => !isArchive(file))
  const leftOut: LeftOut = { useless: [], inside: [], failed: [] }
  try {
    if (plain.length > 0) {
      await takeIn(plain, `${side}/files`)
      leftOut.useless.push(...(await place(`${side}/files`, folder)))
    }
    for (const archive of chosen.filter(isArchive))
      await addArchive(archive, side, folder, leftOut).catch((error) => {
        console.warn(`${archive.name} can't be unpacked: ${error}`)
        leftOut.failed.push({ name: archive.name, error })
      })
  } finally {
    await FileTools.deleteFile(side)
  }
  return leftOut
}

async function addArchive(archive: File, side: string, folder: string, leftOut: LeftOut): Promise<void> {
  const [path] = await takeIn([archive], side)
  const unpacked = path!.replace(/\.zip$/i, '')
  await files.unzip(path!, unpacked)
  const found = await DataImportUtils.getExternalData(unpacked)
  const inside = await innerArchives(unpacked, found)
  for (const inner of inside) await files.remove(inner.path)
  leftOut.inside.push(...inside.map(({ name }) => name))
  if (found.length === 0) {
    if (inside.length === 0) leftOut.useless.push(archive.name)
    return
  }
  const libraries = found.filter(({ fileType }) => fileType === 'plotting')
  await placeLibraries(libraries, `${folder}/Plotting`)
  if (found.length > libraries.length)
    await files.move(unpacked, newFolder(folder, archive.name, await namesIn(folder)))
}

/** Plot libraries are looked for in this one folder. */
async function placeLibraries(libraries: { filePath: string; fileName: string }[], folder: string) {
  for (const { filePath, fileName } of libraries) {
    const taken = (await files.exists(folder)) ? await namesIn(folder) : []
    await files.move(filePath, newFolder(folder, fileName, taken))
  }
}

/**
 * Files of one name belong together, so where one of their names is taken, all get a folder of their own. Answers the
 * names of those that nobody could import.
 */
async function place(from: string, folder: string): Promise<string[]> {
  const [incoming, taken] = [await namesIn(from), await namesIn(folder)]
  const beside = (await FileTools.getPathListByFilter(folder, { type: 'file' })).map(({ name }) => name)
  const isFree = incoming.every((name) => !taken.includes(name))
  const offered = (await DataImportUtils.getExternalData(from)).map(({ filePath }) => lastName(filePath))
  const wanted = [...offered, ...(isFree ? beside : [])]
  const kept = incoming.filter((name) => wanted.some((main) => belongsTo(name, main)))
  const leftOut = incoming.filter((name) => !kept.includes(name))
  for (const name of leftOut) await files.remove(`${from}/${name}`)
  if (kept.length > 0) await files.move(from, isFree ? folder : newFolder(folder, kept[0]!, taken))
  return leftOut
}

const namesIn = async (folder: string) => (await FileTools.getPathList(folder)).map(({ name }) => name)

/** Path of a folder that isn't there yet, named after a file. */
function newFolder(folder: string, fileName: string, taken: string[]): string {
  const name = safeName(fileName.replace(/(?<=.)\..*$/, ''))
  let free = name
  for (let number = 1; taken.includes(free); number++) free = `${name}_${number}`
  return `${folder}/${free}`
}
