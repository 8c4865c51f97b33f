/** What a map has beside its file, for another map that shows the same. What that one has already stays. */
import type { FileService } from '@/platform/files/files'
import { fileNameOf } from '@/platform/files/safeName'
import { nodesFrom } from '../plot/animation/animationFile'
import type { AnimationNode } from '../plot/animation/types'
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

const animationsOf = (account: string, map: string) => `${account}/Data/Animation/${fileOf(map)}`

/** Both maps show the same plot symbols, so they can move in the same way. */
export function copyAnimations(files: FileService, account: string, from: string, to: string): Promise<void> {
  return copyOnce(files, animationsOf(account, from), animationsOf(account, to))
}

/** For a new map that shows only some of the symbols. */
export async function copyFittingAnimations(
  files: FileService,
  account: string,
  from: string,
  to: string,
  fits: (nodes: readonly AnimationNode[]) => Promise<boolean>,
): Promise<void> {
  const folder = animationsOf(account, from)
  if (!(await files.exists(folder))) return
  for (const { path, isDirectory } of await files.listDeep(folder)) {
    if (isDirectory) continue
    const nodes = await files
      .readText(path)
      .then(nodesFrom)
      .catch(() => [])
    if (await fits(nodes)) await copyOnce(files, path, animationsOf(account, to) + path.slice(folder.length))
  }
}

async function copyOnce(files: FileService, from: string, to: string): Promise<void> {
  if ((await files.exists(from)) && !(await files.exists(to))) await files.copy(from, to)
}
