/** KML texts in an archive (".kmz"). */
import { BlobReader, BlobWriter, type FileEntry, ZipReader, ZipWriter } from '@zip.js/zip.js'
import { FileError } from '@/platform/files/FileError'
import { extension } from '@/platform/files/path'
import { refuseArchive } from '@/platform/files/refuseArchive'
import { DataError } from '../../DataError'

/** No text of so many bytes shrinks as much as one that was made to fill the device. */
const suspect = 2 ** 28

/**
 * Hands over all texts of an archive, one after another: the first may only point to the others. `free` is the number of
 * bytes that the device has room for.
 */
export async function unpackKml(
  archive: Blob,
  free: number,
  take: (block: Uint8Array) => void,
): Promise<void> {
  const reader = new ZipReader(new BlobReader(archive), { useWebWorkers: false })
  try {
    const entries = await reader.getEntries()
    const texts = entries.filter(
      (entry): entry is FileEntry => !entry.directory && extension(entry.filename) === 'kml',
    )
    if (texts.length === 0) throw new DataError('Damaged', 'This archive holds no KML file')
    refuseArchive(archive.size, texts, { free, suspect })
    let left = texts.reduce((sum, { uncompressedSize }) => sum + uncompressedSize, 0)
    const write = (block: Uint8Array) => {
      left -= block.length
      if (left < 0) throw new DataError('Damaged', 'This archive holds more than it says')
      take(block)
    }
    for (const text of texts) await text.getData(new WritableStream({ write }))
  } catch (cause) {
    const isKnown = cause instanceof DataError || cause instanceof FileError
    if (isKnown || (cause as Error).name === 'QuotaExceededError') throw cause
    throw new DataError('Damaged', 'This archive is damaged', { cause })
  }
}

export async function packKml(text: Blob): Promise<Uint8Array> {
  const writer = new ZipWriter(new BlobWriter(), { useWebWorkers: false })
  await writer.add('doc.kml', new BlobReader(text))
  return new Uint8Array(await (await writer.close()).arrayBuffer())
}
