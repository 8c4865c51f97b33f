/** Whoever brings a picture that is too large hears so at once, not when an hour's work has filled the device. */
import { DataError } from '../DataError'
import type { DataFile } from '../DataFile'
import { usualSide } from '../raster/createRaster'

/** It lies on the device twice while it comes in. */
const copies = 2
const gigabyte = 1e9

/** Tiles to a side that are tried. */
const tried = 6

/** `bytes` are the most that it can take. Where that is too much, `lookCloser` says what it takes. */
export async function refuseWithoutRoom(
  bytes: number,
  lookCloser: () => Promise<number> = async () => bytes,
): Promise<void> {
  const { quota = Number.POSITIVE_INFINITY, usage = 0 } =
    (await globalThis.navigator?.storage?.estimate().catch(() => undefined)) ?? {}
  const free = quota - usage
  if (bytes * copies <= free) return
  const needed = copies * (await lookCloser())
  if (needed <= free) return
  const code = `${Math.ceil(needed / gigabyte)} GB`
  throw new DataError('NeedsRoom', `This picture needs ${code}, and ${free} bytes are free`, { code })
}

/** Takes some tiles from everywhere in a picture, and answers how many bytes all would need. */
export async function sampledSize(
  into: DataFile,
  { width, height }: { width: number; height: number },
  take: (column: number, row: number, size: { width: number; height: number }) => Promise<void>,
): Promise<number> {
  const size = () =>
    ['page_count', 'page_size'].reduce((all, name) => all * Number(into.db.value(`PRAGMA ${name}`)), 1)
  const before = size()
  const placesIn = (length: number) => {
    const all = Math.ceil(length / usualSide)
    const places = Array.from({ length: tried }, (_, n) => Math.floor(((n + 0.5) * all) / tried))
    return [...new Set(places)].map((place) => place * usualSide)
  }
  const [columns, rows] = [placesIn(width), placesIn(height)]
  for (const row of rows)
    for (const column of columns) await take(column, row, { width: usualSide, height: usualSide })
  const share = (columns.length * rows.length * usualSide ** 2) / (width * height)
  return (size() - before) / share
}
