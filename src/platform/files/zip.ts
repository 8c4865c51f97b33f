import { ZipWriter } from '@zip.js/zip.js'
import type { DeviceFiles, FileEntry } from './DeviceFiles'
import { FileError } from './FileError'
import { freeName } from './freeName'

/** Told how many bytes of how many are done. */
export type Progress = (done: number, total: number) => void

/** Packs files and folders, each under its own name, and hands the archive over in blocks. */
export async function zipTo(
  files: DeviceFiles,
  sources: string[],
  writeBlock: (block: Uint8Array) => Promise<void>,
  onProgress?: Progress,
  signal?: AbortSignal,
): Promise<void> {
  const entries = await entriesOf(files, sources)
  const total = entries.reduce((sum, [, { size }]) => sum + size, 0)
  const writer = new ZipWriter(new WritableStream<Uint8Array>({ write: writeBlock }), {
    useWebWorkers: false,
    signal,
  })
  let done = 0
  for (const [name, { path, isDirectory, size, mtime }] of entries) {
    signal?.throwIfAborted()
    if (isDirectory) {
      await writer.add(`${name}/`, undefined, { directory: true })
      continue
    }
    const before = done
    await writer.add(name, (await files.content(path)).stream(), {
      lastModDate: new Date(mtime),
      onprogress: async (part) => onProgress?.(before + part, total),
    })
    done += size
  }
  await writer.close()
  onProgress?.(total, total)
}

/** What goes into the archive, by its name there. */
async function entriesOf(files: DeviceFiles, sources: string[]): Promise<[string, FileEntry][]> {
  const found: [string, FileEntry][] = []
  const tops: string[] = []
  for (const source of sources) {
    const entry = await files.entry(source)
    if (!entry) throw new FileError('not-found', `There is no ${source}`)
    const top = freeName(entry.name, tops)
    tops.push(top)
    found.push([top, entry])
    if (!entry.isDirectory) continue
    for (const below of await files.listDeep(entry.path))
      found.push([top + below.path.slice(entry.path.length), below])
  }
  return found
}
