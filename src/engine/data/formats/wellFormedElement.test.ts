/*
 * Checks what the quick XML reader makes of an element, and that it answers undefined for whatever
 * it must not judge.
 */
import { expect, test } from 'vitest'
import { wellFormedElement } from './wellFormedElement'

const read = (text: string) => wellFormedElement(text, (words) => words.replaceAll('&amp;', '&'))

test('an element has its parts by their names, its attributes and its words', () => {
  // The `&amp;` in CDATA must stay as it is, while the others are decoded.
  const text = `<k:a b="1&amp;2" x:c='"'>A &amp; <!-- <d> --><d/><k:d >1 </k:d><![CDATA[<B> &amp;]]></k:a>`
  const parts = [{ '#text': '' }, { '#text': '1 ' }]
  expect(read(text)).toEqual({ '@b': '1&2', '@c': '"', d: parts, '#text': 'A & <B> &amp;' })
})

// The last has 102 levels, the fewest that are refused: its innermost element begins with 101
// open, above the limit of 100.
test.each([
  '<a><b></a></b>',
  '<a><b></a>',
  '<a>',
  '<a/><b/>',
  '<a b=1/>',
  '<a><constructor/></a>',
  '<a>'.repeat(102) + '</a>'.repeat(102),
])('%.30s is left to the library', (text) => {
  expect(read(text)).toBeUndefined()
})
