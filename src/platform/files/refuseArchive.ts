import type { Entry } from '@zip.js/zip.js'
import { FileError } from './FileError'

/** Content that shrank more than so many times was made to fill the device, if there is much of it. */
const mostShrunk = 200
/** Large grids of a single value shrink as much, up to this many bytes. */
const largestBlank = 2 ** 31
/** As it is, Deflate and its larger kin. */
const knownPackings = [0, 8, 9]

export interface Room {
  /** Bytes that may be written. */
  free: number
  /** Bytes of content from which on it matters how much it shrank. */
  suspect?: number
}

/** What stands against unpacking these entries of an archive of so many bytes, whoever does it. */
export function refuseArchive(
  packed: number,
  entries: readonly Entry[],
  { free, suspect = largestBlank }: Room,
): void {
  if (entries.some(({ encrypted }) => encrypted))
    throw new FileError('locked-archive', 'The archive needs a password')
  const other = entries.find(({ compressionMethod }) => !knownPackings.includes(compressionMethod))
  if (other) throw new FileError('unknown-archive', `${other.filename} is packed in an unknown way`)
  const unpacked = entries.reduce((sum, { uncompressedSize }) => sum + uncompressedSize, 0)
  if (unpacked > suspect && unpacked > mostShrunk * packed)
    throw new FileError('too-large', `The archive of ${packed} bytes would unpack to ${unpacked}`)
  if (unpacked > free) throw new FileError('no-room', `The archive needs ${unpacked} bytes, ${free} are free`)
}

/** How archives of other kinds begin, whatever their name says. */
const otherKinds = ['Rar!', '7z\xbc\xaf', '\x1f\x8b', 'BZh', '\xfd7zXZ']

export async function refuseOtherKinds(archive: Blob): Promise<void> {
  const start = String.fromCharCode(...new Uint8Array(await archive.slice(0, 6).arrayBuffer()))
  if (otherKinds.some((kind) => start.startsWith(kind)))
    throw new FileError('unknown-archive', 'This archive is no ZIP')
}
