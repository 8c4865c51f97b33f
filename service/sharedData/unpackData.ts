import { existsSync, openAsBlob } from 'node:fs'
import { copyFile, mkdir, open, readdir, rename, rm, statfs, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { BlobReader, ZipReader } from '@zip.js/zip.js'
import { DatasetType } from '@/engine/codes/DatasetType'
import type { DataFiles } from '@/engine/data/DataFiles'
import { roadName } from '@/engine/roads/roadName'
import { runSideJob } from '@/engine/worker/sideJobs'
import { isDatasource } from '../isDatasource.mjs'
import { diskStore } from './diskStore'

const MB = 2 ** 20
/**
 * Bytes that an archive may take here. What is larger is looked through on the devices that fetch it; what packs better than
 * data ever do only fills the disk.
 */
const mostRoom = (packed: number) => Math.min(500 * MB, 5 * MB + 50 * packed)

/** Bytes of the disk that stay free for what people bring. */
const leastFree = 1000 * MB

/** An archive that somebody shares, and the folder for what is made of it. */
export interface SharedArchive {
  name: string
  archive: string
  folder: string
  /** Where it is unpacked first. Two threads need a place each. */
  side?: string
}

/**
 * Lays the data files and road networks of an archive into its folder, once. Roads that are no network yet become one. The
 * files get numbers for names, whatever they were called. `getOn` hears that the work goes on.
 */
export async function unpackData(
  data: DataFiles,
  { name, archive, folder, side = `${folder}.new` }: SharedArchive,
  getOn = () => {},
): Promise<string[]> {
  if (!existsSync(folder)) {
    const { bavail, bsize } = await statfs(dirname(folder))
    if (bavail * bsize < leastFree) throw new Error('The disk is nearly full')
    await rm(side, { recursive: true, force: true })
    await mkdir(side, { mode: 0o700 })
    try {
      await unpack(archive, side)
      const databases = (await readdir(side)).filter((name) => name.endsWith('.pqb'))
      for (const each of databases) await networksOf(data, join(side, each), getOn)
    } catch (error) {
      await rm(side, { recursive: true })
      // A full disk may have room again; a damaged archive stays as it is.
      if ((error as NodeJS.ErrnoException).errno !== undefined) throw error
      console.warn(`“${name}” can't be looked through: ${(error as Error).message}`)
      await mkdir(side)
    }
    // Another thread may have been quicker.
    await rename(side, folder).catch((error) => {
      if (!existsSync(folder)) throw error
      return rm(side, { recursive: true })
    })
  }
  return (await readdir(folder)).map((each) => join(folder, each))
}

async function unpack(archive: string, folder: string): Promise<void> {
  const numbers = new Map<string, number>()
  const content = await openAsBlob(archive)
  let room = mostRoom(content.size)
  if (await isDatasource(archive)) {
    if (content.size <= room) await copyFile(archive, join(folder, '0.pqb'))
    return
  }
  const reader = new ZipReader(new BlobReader(content), { useWebWorkers: false })
  for await (const entry of reader.getEntriesGenerator()) {
    const [, stem = '', ending = ''] = /^(.*)\.(pqb|pqd|onm)$/i.exec(entry.filename) ?? []
    if (entry.directory || !stem || entry.uncompressedSize > room) continue
    room -= entry.uncompressedSize
    if (!numbers.has(stem)) numbers.set(stem, numbers.size)
    const file = await open(join(folder, `${numbers.get(stem)}.${ending.toLowerCase()}`), 'w', 0o600)
    let left = entry.uncompressedSize
    const target = new WritableStream<Uint8Array>({
      async write(part) {
        left -= part.length
        if (left < 0) throw new Error('It is larger than it says')
        await file.writeFile(part)
      },
    })
    await entry.getData(target, { useWebWorkers: false, checkCrc32: true }).finally(() => file.close())
  }
  await reader.close()
}

async function networksOf(data: DataFiles, path: string, getOn: () => void): Promise<void> {
  getOn()
  const { datasets } = await data.openDatasource(path, true)
  const roads: string[] = []
  for (const { name, type } of datasets) {
    if (type !== DatasetType.LINE) continue
    const fields = await data.fields({ path, dataset: name })
    if (fields.some((field) => field.name === roadName)) roads.push(name)
  }
  await data.closeDatasource(path)
  const run = runSideJob((file) => diskStore.open(file))
  for (const [number, name] of roads.entries()) {
    const results = `${path}.results`
    const keep: Uint8Array[] = []
    const order = { roadField: roadName }
    await run(
      'network',
      { from: path, into: results },
      [name],
      order,
      getOn,
      () => {},
      (made) => keep.push(made),
    )
    await rm(results)
    for (const network of keep) await writeFile(`${path}.${number}.onm`, network, { mode: 0o600 })
  }
}
