import type { FileService } from '@/platform/files/files'
import { parentFolder } from '@/platform/files/path'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { type NameNote, type NewName, nameNotes } from './nameNotes'
import { followAtRest } from './newNames'

type Data = Remote<DataService>

interface GivenName extends NameNote {
  /** The note's file. */
  file: string
}

/** Finishes what a device that died has left undone. Nothing may be open yet. */
export async function finishNewNames(data: Data, files: FileService): Promise<void> {
  for (const given of await givenNames(data, files))
    await followAtRest(files, given).then(
      () => files.remove(given.file),
      (error: unknown) => console.error('Not everything knows a new name yet', error),
    )
}

/** The names that were given, the oldest first. Other notes go: the device died before, or something has changed since. */
async function givenNames(data: Data, files: FileService): Promise<GivenName[]> {
  const given: GivenName[] = []
  const present = new Map<string, Set<string>>()
  const isGiven = async (name: NewName): Promise<boolean> => {
    const { place, from, to } = wordsOf(name)
    const names = present.get(place) ?? new Set(await namesBeside(name, data, files))
    present.set(place, names)
    if ((to && !names.has(to)) || names.has(from)) return false
    // The note before this one tells of what was there until then.
    names.delete(to)
    names.add(from)
    return true
  }
  for (const { path: file } of (await nameNotes(files)).toReversed()) {
    const note = readNote(await files.readText(file))
    try {
      if (note && (await isGiven(note.name))) given.unshift({ ...note, file })
      else await files.remove(file)
    } catch (error) {
      // Data that can't be read right now may be read another time.
      console.warn(`Nobody knows yet whether a name was given: ${error}`)
    }
  }
  return given
}

function readNote(text: string): NameNote | null {
  try {
    const note: NameNote = JSON.parse(text)
    const { place, from, to } = wordsOf(note.name)
    return [note.account, place, from, to].every((word) => typeof word === 'string') ? note : null
  } catch {
    return null
  }
}

/** Both names, and what they are names in. What has gone has no new one. */
function wordsOf(name: NewName): { place: string; from: string; to: string } {
  if ('field' in name) {
    const { of, from, to } = name.field
    return { place: `${of.path}\n${of.dataset}`, from, to: to ?? '' }
  }
  const { from, to } = name.move
  if (from.dataset !== undefined) return { place: from.path, from: from.dataset, to: to.dataset ?? '' }
  return { place: parentFolder(from.path), from: from.path, to: to.path ?? '' }
}

/** All that have a name where this one was to be given. */
async function namesBeside(name: NewName, data: Data, files: FileService): Promise<string[]> {
  if ('move' in name && name.move.from.dataset === undefined) {
    const folder = parentFolder(name.move.from.path)
    return (await files.exists(folder)) ? (await files.list(folder)).map((each) => each.path) : []
  }
  const { path } = 'field' in name ? name.field.of : name.move.from
  try {
    const { datasets } = await data.openDatasource(path, true)
    const named = 'field' in name ? data.fields(name.field.of) : Promise.resolve(datasets)
    return (await named.finally(() => data.closeDatasource(path))).map((each) => each.name)
  } catch (error) {
    if ((error as Error).name === 'NotFound') return []
    throw error
  }
}
