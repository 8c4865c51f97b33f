/*
 * Sends short MIF texts, one byte per letter, through `withLegibleHead` and compares what comes
 * back: under a neutral charset a broken letter before the Data line becomes "_", while the same
 * byte after it stays.
 */
import { expect, test } from 'vitest'
import { withLegibleHead } from './legibleHead'

const bytes = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0))
const read = (content: Uint8Array) => {
  const into = new Uint8Array(content.length)
  const size = content.length
  withLegibleHead({ size, read: (to, at) => to.set(content.subarray(at, at + to.length)) }).read(into, 0)
  return new TextDecoder('latin1').decode(into)
}

test.each([
  ['Charset "Neutral"\n  \xe5__ Float\nData\n\xe5\n', 'Charset "Neutral"\n  ___ Float\nData\n\xe5\n'],
  ['Charset "Neutral"\n  \xe6\xb0\xb4 Float\nData\n', undefined],
  ['Charset "WindowsSimpChinese"\n  \xcb\xae Float\nData\n', undefined],
])('of %j only halves of letters change', (text, wanted = text) => {
  expect(read(bytes(text))).toBe(wanted)
})
