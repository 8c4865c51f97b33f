/**
 * What was drawn or walked with the camera, as files. They stand apart from what the camera needs, which many a device fetches
 * last: a dataset can get another name before that.
 */
import type { FileService } from '@/platform/files/files'
import type { DrawnShape } from '../ar/storePlaces'
import type { Value } from '../data/types'
import type { Position } from '../geometry/types'
import { type DatasetMove, isMoved } from '../session/lastingRef'
import type { DatasetPlace } from '../workspace/shownLayer'

/** What a drawing or a walk becomes when nobody saves it. */
export interface Head extends DatasetPlace {
  shape: DrawnShape
  values?: Record<string, Value>
}

/** One line of the file: what it is for, all places anew, or one more. */
export type Entry = { head: Head } | { all: Position[] } | { place: Position }

/** A folder of their own: whoever looks through it removes what is no drawing. */
export const folderOf = (account: string) => `${account}/Data/PictureDrafts`

/** What was left behind goes where its dataset is now. */
export async function movePictureDrafts(
  files: Pick<FileService, 'append' | 'readText' | 'list' | 'exists'>,
  account: string,
  move: DatasetMove,
): Promise<void> {
  const folder = folderOf(account)
  if (!(await files.exists(folder))) return
  for (const { path } of await files.list(folder)) {
    const head = readDraft(await files.readText(path))?.head
    if (!head || !isMoved(move, head)) continue
    await files.append(path, `\n${JSON.stringify({ head: { ...head, ...move.to } } satisfies Entry)}\n`)
  }
}

/** A line that was cut short is simply missing. */
export function readDraft(text: string): { head: Head; places: Position[] } | null {
  let head: Head | undefined
  let places: Position[] = []
  for (const line of text.split('\n')) {
    const entry = parsed(line)
    if (!entry) continue
    if ('head' in entry) head = entry.head
    else if ('all' in entry) places = entry.all
    else if ('place' in entry) places.push(entry.place)
  }
  return head ? { head, places } : null
}

function parsed(line: string): Entry | null {
  try {
    const value: unknown = JSON.parse(line)
    return typeof value === 'object' ? (value as Entry | null) : null
  } catch {
    return null
  }
}
