import { ZipWriter } from '@zip.js/zip.js'
import type { DeviceFiles, FileEntry } from './DeviceFiles'
import { FileError } from './FileError'
import { freeName } from './freeName'

/** Told how many bytes of how many are done. */
export type Progress = (done: number, total: number) => void

/** Photos and packed pictures don't get smaller than this, and keep a phone busy for long. */
const worthPacking = 0.05
const sampleSize = 2 ** 15
const samples = 8

/**
 * Packs files and folders, each under its own name, and hands the archive over in blocks. A file that would not get
 * smaller by the share of `worth` goes in as it is.
 */
export async function zipTo(
  files: DeviceFiles,
  sources: string[],
  writeBlock: (block: Uint8Array) => Promise<void>,
  onProgress?: Progress,
  signal?: AbortSignal,
  worth = worthPacking,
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
    const content = await files.content(path)
    await writer.add(name, content.stream(), {
      ...((await savingIn(content)) < worth && { level: 0 }),
      lastModDate: new Date(mtime),
      onprogress: async (part) => onProgress?.(before + part, total),
    })
    done += size
  }
  await writer.close()
  onProgress?.(total, total)
}

/** The share that packing saves, judged by pieces from all over a file; small ones are packed anyway. */
async function savingIn(content: Blob): Promise<number> {
  if (content.size < 2 * samples * sampleSize) return 1
  const pieces = Array.from({ length: samples }, (_, place) => {
    const start = Math.floor((place * content.size) / samples)
    return content.slice(start, start + sampleSize)
  })
  const packed = new Blob(pieces).stream().pipeThrough(new CompressionStream('deflate'))
  return 1 - (await new Response(packed).arrayBuffer()).byteLength / (samples * sampleSize)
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
