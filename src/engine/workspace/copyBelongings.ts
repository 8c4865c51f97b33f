/** What a map has beside its file, for another map that shows the same. What that one has already stays. */
import type { FileService } from '@/platform/files/files'
import { fileNameOf } from '@/platform/files/safeName'
import { symbolEndings } from './workspaceFile'

const fileOf = (map: string) => fileNameOf(map || 'Map')

export const symbolsOf = (account: string, map: string): string => `${account}/Data/Symbol/${fileOf(map)}`

export async function copySymbols(
  files: FileService,
  account: string,
  from: string,
  to: string,
): Promise<void> {
  for (const ending of symbolEndings)
    await copyOnce(files, `${symbolsOf(account, from)}.${ending}`, `${symbolsOf(account, to)}.${ending}`)
}

/** Both maps show the same plot symbols, so they can move in the same way. */
export function copyAnimations(files: FileService, account: string, from: string, to: string): Promise<void> {
  const folder = `${account}/Data/Animation`
  return copyOnce(files, `${folder}/${fileOf(from)}`, `${folder}/${fileOf(to)}`)
}

async function copyOnce(files: FileService, from: string, to: string): Promise<void> {
  if ((await files.exists(from)) && !(await files.exists(to))) await files.copy(from, to)
}
