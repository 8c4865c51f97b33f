/*
 * Reads the list of entries first, checks all of it, and only then writes the files one after
 * another through the store. Names in an unknown encoding need a second reading of the list, once
 * all their bytes have been collected to find the letters. Failures leave as a FileError, except
 * after an abort, when the cause is passed on as it is. What was unpacked before a failure stays
 * in the folder, so clearing it is up to the caller.
 */
import { BlobReader, type Entry, ZipReader } from '@zip.js/zip.js'
import { archiveName, lettersOfNames } from './archiveName'
import { FileError } from './FileError'
import type { FileStore } from './FileStore'
import { fillFile } from './fillFile'
import type { Letters } from './letters'
import { parentFolder, resolvePath } from './path'
import { refuseArchive, refuseOtherKinds } from './refuseArchive'
import type { Progress } from './zip'

const mostEntries = 200_000
/** What these computers add to every archive: a shadow of each file, with its name. */
const leftByMacs = /(^|\/)(__MACOSX\/|\._)/

/** Unpacks an archive into an empty folder. `room` is the number of bytes that may be written. */
export async function unzipInto(
  archive: Blob,
  folder: string,
  store: FileStore,
  room: number,
  onProgress?: Progress,
  signal?: AbortSignal,
): Promise<void> {
  const oldNames: Uint8Array[] = []
  let letters: Letters | undefined
  const reader = new ZipReader(new BlobReader(archive), {
    decodeText(text, _, type) {
      // While letters is unset, a name that can't be decoded is replaced by its running number,
      // "1", "2" and so on, which resolvePath accepts.
      const name = archiveName(text) ?? letters?.decode(text)
      // Its bytes may look like a path of another kind as long as nobody knows what they mean.
      return name ?? (type === 'filename' ? String(oldNames.push(text)) : '')
    },
    filenameValidation: 'tolerant',
  })
  try {
    // This comes before the entries are read, so that an archive of another kind is reported as
    // such and not as damaged.
    await refuseOtherKinds(archive)
    let entries = await safeEntries(reader, folder)
    if (oldNames.length > 0) {
      letters = lettersOfNames(oldNames)
      entries = await safeEntries(reader, folder)
    }
    refuseArchive(
      archive.size,
      entries.map(([, entry]) => entry),
      { free: room },
    )
    const total = entries.reduce((sum, [, entry]) => sum + entry.uncompressedSize, 0)
    let done = 0
    for (const [path, entry] of entries) {
      signal?.throwIfAborted()
      if (entry.directory) {
        await store.createFolder(path)
        continue
      }
      // Progress within an entry starts from zero, so what earlier entries took is added: after a
      // file of 100 bytes, 20 bytes of the next are reported as 120.
      const before = done
      await extract(entry, path, store, signal, (part) => onProgress?.(before + part, total))
      done += entry.uncompressedSize
    }
    onProgress?.(total, total)
  } catch (cause) {
    if (cause instanceof FileError || signal?.aborted) throw cause
    throw new FileError('damaged', `The archive can't be read: ${(cause as Error).message}`, { cause })
  } finally {
    // A failure to close is dropped, as it would replace the error that is on its way out.
    await reader.close().catch(() => {})
  }
}

/** The entries with the paths they get. Refuses an archive that reaches out of the folder. */
async function safeEntries(reader: ZipReader<unknown>, folder: string): Promise<[string, Entry][]> {
  const entries: [string, Entry][] = []
  for await (const entry of reader.getEntriesGenerator()) {
    if (leftByMacs.test(entry.filename)) continue
    // Checked before adding, so exactly mostEntries are accepted and the next one is refused.
    // Skipped shadows don't count.
    if (entries.length === mostEntries) throw new FileError('too-large', 'The archive holds too many files')
    if (entry.symlink) throw new FileError('unsafe-archive', `The archive holds a link: ${entry.filename}`)
    entries.push([insideOf(folder, entry.filename), entry])
  }
  return entries
}

function insideOf(folder: string, name: string): string {
  try {
    return resolvePath(folder, name)
  } catch (cause) {
    throw new FileError('unsafe-archive', `The archive reaches out of its folder: ${name}`, { cause })
  }
}

async function extract(
  entry: Entry,
  path: string,
  store: FileStore,
  signal: AbortSignal | undefined,
  onPart: (done: number) => void,
): Promise<void> {
  if (entry.directory) return
  // An archive may list a file without listing its folder.
  await store.createFolder(parentFolder(path))
  let done = 0
  let failure: unknown
  await fillFile(await store.write(path, 'start'), async (writer) => {
    const target = new WritableStream<Uint8Array>({
      write: async (block) => {
        done += block.length
        try {
          // The check for free room added up the sizes that the entries declare. Counting before
          // the write keeps a block that exceeds the declared size from reaching the store.
          if (done > entry.uncompressedSize)
            throw new FileError('damaged', `${entry.filename} is larger than it says`)
          await writer.write(block)
        } catch (error) {
          // Kept so that the store's own error reaches the caller, whatever getData rejects with:
          // a full device stays 'no-room' and doesn't turn into 'damaged'.
          failure = error
          throw error
        }
        onPart(done)
      },
    })
    await entry
      .getData(target, {
        checkCrc32: true,
        checkOverlappingEntry: true,
        useWebWorkers: false,
        signal,
      })
      .catch((error) => {
        throw failure ?? error
      })
  })
}
