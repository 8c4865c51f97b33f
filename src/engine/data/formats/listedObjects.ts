import { DataError } from '../DataError'

export interface ObjectText {
  text: string
  /** Whether it stood in the list of another one. */
  isListed: boolean
}

/** Whoever nests objects deeper wants to do harm. */
const mostOpen = 1000

/**
 * The objects of a JSON text that comes in blocks, one after another: so a file of any size can be read. Where the outermost
 * one has a list of objects by the name of `list`, these come first; in its own text a 0 stands for all of them, beside others that are null. Every block
 * is looked through once, however long an object is.
 */
export function* listedObjects(blocks: Iterable<string>, list: string): Generator<ObjectText> {
  /** A text whole, a brace, or the beginning of a text that is still to come. */
  const signs = /"[^"\\]*(?:\\.[^"\\]*)*"|["{}]/gs
  const endOfText = /[^"\\]*(?:\\.[^"\\]*)*"/sy
  /** What earlier blocks hold of the object at hand, and what they hold since the last sign. */
  let [before, between] = ['', '']
  /** The last sign, where that tells whether an object is listed: the list's name, or the end of another one. */
  let last = ''
  let isText = false
  let depth = 0
  let isListed = false
  /** What stands around the objects of the list. */
  let around = ''
  let cut = ''
  for (const next of blocks) {
    let block = cut + next
    // What takes the meaning from a sign stays with it.
    cut = endsInEscape(block) ? '\\' : ''
    if (cut) block = block.slice(0, -1)
    /** Until `start` the block was handed over, and at `after` the last sign ends. */
    let [start, after] = [0, 0]
    signs.lastIndex = 0
    if (isText) {
      endOfText.lastIndex = 0
      const rest = endOfText.exec(block)?.[0]
      isText = rest === undefined
      if (rest !== undefined) {
        last = depth === 1 ? between + rest : ''
        between = ''
        after = signs.lastIndex = rest.length
      }
    }
    for (let found = isText ? null : signs.exec(block); found; found = signs.exec(block)) {
      const [sign] = found
      if (sign === '"') {
        isText = true
        between = ''
        after = found.index
        break
      }
      if (sign === '{') {
        if (depth < 2) {
          const words = between + block.slice(after, found.index)
          if (depth === 0) refuseWords(words)
          else
            isListed =
              last === '}'
                ? /^\s*,\s*(?:null\s*,\s*)*$/.test(words)
                : last === `"${list}"` && /^\s*:\s*\[\s*(?:null\s*,\s*)*$/.test(words)
          if (isListed && last !== '}') around = `${before}${block.slice(start, found.index)}0`
          if (depth === 0 || isListed) {
            before = ''
            start = found.index
          }
        }
        last = ''
        if (++depth > mostOpen) throw new DataError('Damaged', 'The objects of this file lie too deep')
      } else if (depth === 0) refuseWords(sign)
      else if (sign === '}') {
        depth--
        last = ''
        if (depth === Number(isListed)) {
          const own = before + block.slice(start, signs.lastIndex)
          yield { text: isListed ? own : around + own, isListed }
          if (isListed) last = '}'
          else around = ''
          isListed = false
          before = ''
          start = signs.lastIndex
        }
      } else last = depth === 1 ? sign : ''
      between = ''
      after = signs.lastIndex
    }
    between = joined(between, block.slice(after))
    before = joined(before, block.slice(start))
    if (depth > 0) continue
    refuseWords(between)
    before = between = ''
  }
  if (depth > 0) throw new DataError('Damaged', 'This file ends in the middle of an object')
}

function endsInEscape(block: string): boolean {
  let signs = 0
  while (block[block.length - 1 - signs] === '\\') signs++
  return signs % 2 === 1
}

function joined(before: string, block: string): string {
  try {
    return before + block
  } catch (cause) {
    throw new DataError('Untaken', 'No text can be so long', { cause, code: 'too-long' })
  }
}

/** Some programs begin each object with a sign that no text may hold otherwise. */
function refuseWords(between: string): void {
  if (between.replaceAll('\x1e', '').trim() !== '')
    throw new DataError('Damaged', 'Beside the objects of this file stands something else')
}
