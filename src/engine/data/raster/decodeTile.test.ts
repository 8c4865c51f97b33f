/*
 * Checks that decodeTile returns sixteen-bit heights unchanged, and that it rejects the same bytes
 * as damaged once they are shortened or altered.
 */
import { expect, test } from 'vitest'
import { decodeTile } from './decodeTile'

/** Heights of sixteen bits, as other programs pack them. */
const heights = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAcAAAAFEAAAAAD8YXVHAAAAJUlEQVQImWNkYFDWREAmAWZBFiFWYTYRdlEOMU4UrjgnPlkxTgDJQgSPI2WlXgAAAABJRU5ErkJggg==',
  'base64',
)

test('heights of another program keep every bit', async () => {
  // The array wraps at 65536, so the last cell (column 6, row 4) is 76570 - 65536 = 11034.
  const cells = Uint16Array.from({ length: 35 }, (_, i) => {
    const [column, row] = [i % 7, Math.floor(i / 7)]
    return column * 9001 + row * 4099 + column * row * 257
  })
  expect(await decodeTile(heights)).toEqual({ width: 7, height: 5, bands: [cells], opacity: undefined })
})

test.each([
  ['cut short', heights.subarray(0, 60)],
  ['with a bit turned', heights.map((byte, at) => (at === 60 ? byte ^ 1 : byte))],
])('a tile %s is told as damaged, not read as other heights', async (_, bytes) => {
  await expect(decodeTile(bytes)).rejects.toMatchObject({ name: 'Damaged' })
})
