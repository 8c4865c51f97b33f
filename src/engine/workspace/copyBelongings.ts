/** What a map has beside its file goes with it, and is copied for another map that shows the same. */
import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { fileNameOf } from '@/platform/files/safeName'
import { sameBytes } from '@/platform/files/sameBytes'
import { nodesFrom } from '../plot/animation/animationFile'
import type { AnimationNode } from '../plot/animation/types'
import { mapFile } from './savedMap'
import { symbolEndings } from './workspaceFile'

const fileOf = (map: string) => fileNameOf(map || nameless)
/** Where a map without a name keeps its animations. */
const nameless = 'Map'

export const symbolsOf = (account: string, map: string): string => `${account}/Data/Symbol/${fileOf(map)}`

/**
 * A deleted map may have left something under the name that a new one gets, and the user may have brought a library of that
 * name: it gets a free one, or the new map would show it in place of what it takes along.
 */
export async function makeRoom(files: FileService, account: string, from: string, to: string): Promise<void> {
  const own = from
    ? belongingsOf(account, from)
    : [
        ...symbolEndings.map((ending) => `${account}/DefaultData/Workspace/Workspace.${ending}`),
        animationsOf(account, from),
      ]
  const there = belongingsOf(account, to)
  const isInTheWay = await Promise.all(
    there.map(async (path, place) => (await files.exists(path)) && !(await isSame(files, path, own[place]))),
  )
  if (!isInTheWay.includes(true)) return
  const taken = await Promise.all(['Map', 'Symbol', 'Animation'].map((each) => namesIn(files, account, each)))
  const free = belongingsOf(account, freeName(fileOf(to), taken.flat()))
  for (const [place, path] of there.entries()) if (isInTheWay[place]) await files.move(path, free[place])
}

/** Most maps have the libraries that the application gives a new one. */
async function isSame(files: FileService, one: string, other: string): Promise<boolean> {
  if (one === other) return true
  if ((await files.isDirectory(one)) || !(await files.exists(other))) return false
  return sameBytes(files, one, other)
}

/** Its symbols and animations. */
export async function removeBelongings(files: FileService, account: string, map: string): Promise<void> {
  for (const path of belongingsOf(account, map)) await files.remove(path)
}

const belongingsOf = (account: string, map: string): string[] => [
  ...symbolEndings.map((ending) => `${symbolsOf(account, map)}.${ending}`),
  animationsOf(account, map),
]

async function namesIn(files: FileService, account: string, kind: string): Promise<string[]> {
  const folder = `${account}/Data/${kind}`
  const all = (await files.exists(folder)) ? await files.list(folder) : []
  return all.map(({ name, isDirectory }) => (isDirectory ? name : name.replace(/\.[^.]*$/, '')))
}

/** A map without a name draws with what the application brings. */
export async function copySymbols(
  files: FileService,
  account: string,
  from: string,
  to: string,
): Promise<void> {
  if (!from) return
  for (const ending of symbolEndings)
    await copyOnce(files, `${symbolsOf(account, from)}.${ending}`, `${symbolsOf(account, to)}.${ending}`)
}

const animationsOf = (account: string, map: string) => `${account}/Data/Animation/${fileOf(map)}`

/** Both maps show the same plot symbols, so they can move in the same way. */
export function copyAnimations(files: FileService, account: string, from: string, to: string): Promise<void> {
  return copyOnce(files, animationsOf(account, from), animationsOf(account, to))
}

/** A map without a name has got one: the next one without begins without its animations. */
export async function leaveNoAnimations(files: FileService, account: string, name: string): Promise<void> {
  const isTaken = name === nameless || (await files.exists(mapFile(account, nameless)))
  if (!isTaken) await files.remove(animationsOf(account, ''))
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
