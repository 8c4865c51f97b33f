import { DataError } from '../DataError'

export interface ObjectText {
  text: string
  /** Whether it stood in the list of another one. */
  isListed: boolean
}

/**
 * The objects of a JSON text that comes in blocks, one after another: so a file of any size can be read. Where the outermost
 * one has a list of objects by the name of `list`, these come first; in its own text each of them is a 0.
 */
export function* listedObjects(blocks: Iterable<string>, list: string): Generator<ObjectText> {
  /** A text whole, a brace, or the beginning of a text that is still to come. */
  const signs = /"[^"\\]*(?:\\.[^"\\]*)*"|["{}]/gs
  // Some programs write null for what they have no object for.
  const begin = new RegExp(`"${list}"\\s*:\\s*\\[\\s*(?:null\\s*,\\s*)*$`)
  const between = /^\s*,\s*(?:null\s*,\s*)*$/
  let text = ''
  /** Until here the signs are known, and until `start` the text was handed over. */
  let at = 0
  let start = 0
  let depth = 0
  let isListed = false
  /** What stands around the objects of the list. */
  let around = ''
  for (const block of blocks) {
    text = joined(text.slice(start), block)
    signs.lastIndex = at - start
    start = 0
    at = text.length
    for (let found = signs.exec(text); found; found = signs.exec(text)) {
      const [sign] = found
      if (sign === '"') {
        at = found.index
        break
      }
      if (sign === '{') {
        if (depth < 2) {
          const before = text.slice(start, found.index)
          if (depth === 0) refuseWords(before)
          else isListed = (around ? between : begin).test(before)
          if (isListed) around += `${before}0`
          if (depth === 0 || isListed) start = found.index
        }
        depth++
      } else if (sign === '}') {
        depth--
        if (depth !== Number(isListed)) continue
        const own = text.slice(start, signs.lastIndex)
        yield { text: isListed ? own : around + own, isListed }
        if (!isListed) around = ''
        isListed = false
        start = signs.lastIndex
      }
    }
    if (depth === 0) refuseWords(text.slice(start))
  }
  if (depth > 0) throw new DataError('Damaged', 'This file ends in the middle of an object')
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
