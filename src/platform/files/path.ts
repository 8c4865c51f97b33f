import { FileError } from './FileError'

/**
 * The home directory as callers put it in front of a path. It is empty: a home-relative path ("/Quorvi/…")
 * and an absolute one are the same text, so nobody can mix them up.
 */
export const homeDirectory = ''

/**
 * The one form of a path inside the device's tree: "/Quorvi/User", without a closing slash, "/" for the top.
 * Refuses parts that would climb.
 */
export function cleanPath(path: string): string {
  const parts = path
    .replace(/^file:\/\//, '')
    .split('/')
    .filter((part) => part !== '')
  const bad = parts.find((part) => part === '.' || part === '..' || /[\\\0]/.test(part))
  if (bad !== undefined) throw new FileError('bad-name', `No name for a file or folder: ${bad}`)
  return `/${parts.join('/')}`
}

/**
 * The path of something named from outside (an archive's entry, a map's companion file) inside `root`.
 * Refuses whatever would leave that folder.
 */
export function resolvePath(root: string, relative: string): string {
  const way = relative.replaceAll('\\', '/')
  const parts: string[] = []
  let leaves = way.startsWith('/') || /^[a-z]:\//i.test(way)
  for (const part of way.split('/')) {
    if (part === '..') leaves ||= parts.pop() === undefined
    else if (part !== '' && part !== '.') parts.push(part)
  }
  if (leaves) throw new FileError('bad-name', `This path leaves its folder: ${relative}`)
  return cleanPath([root, ...parts].join('/'))
}

export function parentFolder(path: string): string {
  return path.slice(0, path.lastIndexOf('/')) || '/'
}

/** The last part of a path: the name of the file or folder. */
export function lastName(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1)
}

/** The ending of a file name in small letters, without the dot; empty when there is none. */
export function extension(path: string): string {
  return /[^/]\.([^./]+)$/.exec(path)?.[1]?.toLowerCase() ?? ''
}

export function isInside(path: string, folder: string): boolean {
  return path === folder || folder === '/' || path.startsWith(`${folder}/`)
}
