/*
 * Checks that letters first met well after the opening sample still settle how a file is read.
 */
import { expect, test } from 'vitest'
import { CachedFile } from './CachedFile'
import { textBlocks } from './textBlocks'

test.each<[BufferEncoding, string]>([
  ['latin1', 'Straße, Höhe über Gelände'],
  ['utf8', 'Straße, 高さ'],
])('%s letters that come late in a long file are read as well', (encoding, words) => {
  // The x's fill two blocks of 1,048,576 bytes and part of the third, where the other letters
  // begin.
  const bytes = Buffer.from('x'.repeat(2_500_000) + words.repeat(99_999), encoding)
  const file = new CachedFile({
    size: bytes.length,
    read: (into, at) => void into.set(bytes.subarray(at, at + into.length)),
  })
  expect([...textBlocks(file, () => {})].join('').slice(2_500_000) === words.repeat(99_999)).toBe(true)
})
