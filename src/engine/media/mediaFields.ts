import { FieldType } from '../codes/FieldType'
import type { DatasetRef, Field, Value } from '../data/types'
import type { Session } from '../session'

/** What an object with photos and films carries. Tables show these names. */
export const mediaFields = [
  'MediaName',
  'MediaFilePaths',
  'Description',
  'HttpAddress',
  'ModifiedDate',
] as const
export type MediaField = (typeof mediaFields)[number]

const textField = (name: string): Field => ({
  name,
  caption: name,
  type: FieldType.TEXT,
  length: 0,
  required: false,
  defaultValue: null,
  system: false,
})

/** Gives a dataset the fields that it lacks. */
export async function addMediaFields({ data }: Pick<Session, 'data'>, ref: DatasetRef): Promise<void> {
  const present = (await data.fields(ref)).map(({ name }) => name)
  for (const name of mediaFields) if (!present.includes(name)) await data.addField(ref, textField(name))
}

/** The files of an object, by their names in the account's folder of photos and films. */
export function fileNames(stored: Value | undefined): string[] {
  if (typeof stored !== 'string' || stored === '') return []
  try {
    const names: unknown = JSON.parse(stored)
    return Array.isArray(names) ? names.filter((name) => typeof name === 'string' && isName(name)) : []
  } catch {
    return []
  }
}

/** Data come from outside, too: what names anything but a file of this one folder is no name. */
const isName = (name: string) => name !== '' && !/^\.|[\\/\0]/.test(name)

export const storedNames = (names: readonly string[]): string => (names.length ? JSON.stringify(names) : '')
