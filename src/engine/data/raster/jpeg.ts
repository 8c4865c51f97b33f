/** Photos take a tenth of the room that they would need to the last bit. */
import type { Pixels } from './Cells'
import { packedBy } from './png'

const quality = 0.9

export const isJpeg = (bytes: Uint8Array) => bytes[0] === 0xff && bytes[1] === 0xd8

const [appendix, startOfCells, end] = [0xff00, 0xffda, 0xffd9]
/** Marks before the size of a picture, whatever the way in which it is packed, and what looks like them. */
const [firstFrame, lastFrame, others] = [0xffc0, 0xffcf, [0xffc4, 0xffc8, 0xffcc]]

/** Whether a photo has this size and was written to its end: all that can be told without unpacking it. */
export function isComplete(photo: Uint8Array, width: number, height: number): boolean {
  const word = (at: number) => photo[at]! * 256 + photo[at + 1]!
  if (word(photo.length - 2) !== end) return false
  for (let at = 2; word(at) > appendix && word(at) !== startOfCells; at += 2 + word(at + 2)) {
    const isFrame = word(at) >= firstFrame && word(at) <= lastFrame && !others.includes(word(at))
    if (isFrame) return word(at + 5) === height && word(at + 7) === width
  }
  return false
}

/** All of the picture must be seen whole. */
export const packJpeg = (picture: Pixels) => packedBy(picture, { type: 'image/jpeg', quality })
