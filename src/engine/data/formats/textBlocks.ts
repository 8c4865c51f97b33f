import { guessLetters } from '@/platform/files/guessLetters'
import { knownLetters, lettersOf } from '@/platform/files/letters'
import type { CachedFile } from './CachedFile'

const blockSize = 1 << 20

/** The text of a file, block by block. Its first bytes or its XML declaration say in which letters. */
export function* textBlocks(file: CachedFile, tell: (share: number) => void): Generator<string> {
  const head = new Uint8Array(Math.min(200, file.size))
  file.read(head, 0)
  const wide = head[0] === 0xff && head[1] === 0xfe ? 'utf-16le' : head[0] === 0xfe ? 'utf-16be' : undefined
  const declared = /^\s*<\?xml[^>]*encoding\s*=\s*["']([\w.-]+)["']/i.exec(
    new TextDecoder().decode(head),
  )?.[1]
  const said = wide ?? knownLetters(declared ?? '')
  const sample = said ? head : sampleOf(file)
  let letters = lettersOf(said ?? guessLetters(sample))
  /** English letters alone, so far, are the same in all. */
  const isOpen = !said && sample.every((byte) => byte < 128)
  for (let at = 0; at < file.size; at += blockSize) {
    const block = new Uint8Array(Math.min(blockSize, file.size - at))
    file.read(block, at)
    tell(at / file.size)
    const options = { stream: at + blockSize < file.size }
    const text = letters.decode(block, options)
    const seen = isOpen && text.includes('\ufffd') ? guessLetters(block) : 'utf-8'
    if (seen === 'utf-8') yield text
    else {
      letters = lettersOf(seen)
      yield letters.decode(block, options)
    }
  }
}

/** Of a file that says nothing the texts themselves must show it. */
function sampleOf(file: CachedFile): Uint8Array {
  const sample = new Uint8Array(Math.min(blockSize, file.size))
  file.read(sample, 0)
  return sample
}
