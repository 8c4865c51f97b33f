import { longestFileName } from '../limits'
import { withoutBlanks } from '../withoutBlanks'
import { FileError } from './FileError'

/**
 * Turns any name (account, server, file, archive) into one safe part of a path. Ordinary names stay as they
 * are; what could act as a path is written as %XX, so that two names never meet in one file. Use it once, on
 * the name as it came: a name that was made safe before is a different name.
 */
export function safeName(name: string): string {
  if (name.trim() === '') throw new FileError('bad-name', 'An empty text is no name')
  const escaped = /^\.{1,2}$/.test(name)
    ? name.replaceAll('.', escapeChar)
    : name.replace(/[\\/:*?"<>|\p{Cc}]|%(?=[0-9a-f]{2})/giu, escapeChar)
  return bytes(escaped) <= longestFileName ? escaped : shortened(escaped)
}

/**
 * The file name of something that is known by its name. What a file is called already, `safeName` would change once
 * more, and the file would not be found again.
 */
export function fileNameOf(name: string): string {
  return isFileName(name) ? name : safeName(name)
}

/** What `safeName` has written as %XX, and what it would, with the blanks around. */
const unreadable = /\s*(?:(?:%(?:2[25AF]|3[ACEF]|[57]C)|[\\/:*?"<>|\p{Cc}])\s*)+/gu

/**
 * The file name of what comes from outside and is listed under it: what no file can bear becomes a blank. Two names may
 * meet, so whoever uses it looks for a free one.
 */
export function readableName(name: string): string {
  const plain = name.replace(unreadable, ' ')
  const readable = withoutBlanks(plain === name ? name : plain.replace(/ (?=\.[^.]*$)/, '')) || 'Data'
  return isTooLong(readable) ? cut(readable, longestName) : fileNameOf(readable)
}

/**
 * The name that a server gives a file. One that could act as a path, or is nothing but an ending, was made to do harm, so
 * it is refused.
 */
export function plainName(name: unknown): string {
  if (typeof name === 'string' && isFileName(name) && /[^\s.]/.test(name.replace(/\.[^.]*$/, ''))) return name
  throw new FileError('bad-name', `No name for a file: ${name}`)
}

/** Bytes of a name that is chosen: a number and an ending have room behind it. */
const longestName = longestFileName - 20

/** Whether a file can't bear the name together with an ending. */
export const isTooLong = (name: string): boolean => bytes(name) > longestName

function isFileName(name: string): boolean {
  return name.trim() !== '' && !/^\.{1,2}$|[\\/:*?"<>|\p{Cc}]/u.test(name) && bytes(name) <= longestFileName
}

function escapeChar(char: string): string {
  return `%${char.charCodeAt(0).toString(16).toUpperCase().padStart(2, '0')}`
}

/**
 * A name too long for a file system keeps its beginning and its ending, told apart by a number made from all
 * of it. No other name comes out with "%7E" in it.
 */
const shortened = (name: string) => cut(name, longestFileName, `%7E${fingerprint(name)}`)

function cut(name: string, longest: number, mark = ''): string {
  const end = mark + (/\.[^.]{1,12}$/.exec(name)?.[0] ?? '')
  const start = [...name.slice(0, longest)]
  while (bytes(start.join('') + end) > longest) start.pop()
  return start.join('') + end
}

function bytes(text: string): number {
  return new TextEncoder().encode(text).length
}

/** 64 bits in two halves that take different ways through the text. */
function fingerprint(text: string): string {
  let [a, b] = [0x811c9dc5, 0x9e3779b9]
  for (const byte of new TextEncoder().encode(text)) {
    a = Math.imul(a ^ byte, 0x01000193)
    b = Math.imul((b ^ byte) + (b << 7), 0x85ebca6b) ^ (b >>> 13)
  }
  return [a, b].map((half) => (half >>> 0).toString(16).padStart(8, '0')).join('')
}
