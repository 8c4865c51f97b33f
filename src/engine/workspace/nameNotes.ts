import type { FileEntry } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { uniqueName } from '@/platform/files/uniqueName'
import type { DatasetRef } from '../data/types'
import type { DatasetMove } from '../session/lastingRef'

/** A dataset has another name or a datasource another file; or a field of a dataset is called otherwise, or has gone. */
export type NewName = { move: DatasetMove } | { field: { of: DatasetRef; from: string; to?: string } }

/** Says that something is about to get another name, or has got it, and that not everything may know it yet. */
export interface NameNote {
  /** Whose maps and scenes know the former name. */
  account: string
  name: NewName
}

const folder = '/Quorvi/NewNames'

/** Settles with the note's file when it is on the device. */
export async function noteName(files: FileService, note: NameNote): Promise<string> {
  const path = `${folder}/${uniqueName(`${Date.now()}.json`)}`
  await files.write(path, JSON.stringify(note))
  return path
}

/** The files of all notes, the oldest first. */
export const nameNotes = async (files: FileService): Promise<FileEntry[]> =>
  (await files.exists(folder)) ? files.list(folder) : []
