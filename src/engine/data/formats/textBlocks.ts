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
  const letters = lettersOf(wide ?? knownLetters(declared ?? '') ?? guessLetters(sampleOf(file)))
  for (let at = 0; at < file.size; at += blockSize) {
    const block = new Uint8Array(Math.min(blockSize, file.size - at))
    file.read(block, at)
    tell(at / file.size)
    yield letters.decode(block, { stream: at + blockSize < file.size })
  }
}

/** Of a file that says nothing the texts themselves must show it. */
function sampleOf(file: CachedFile): Uint8Array {
  const sample = new Uint8Array(Math.min(blockSize, file.size))
  file.read(sample, 0)
  return sample
}
