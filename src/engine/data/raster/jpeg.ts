/** Photos take a tenth of the room that they would need to the last bit. */
import type { Pixels } from './Cells'
import { packedBy } from './png'

const quality = 0.9

export const isJpeg = (bytes: Uint8Array) => bytes[0] === 0xff && bytes[1] === 0xd8

/** All of the picture must be seen whole. */
export const packJpeg = (picture: Pixels) => packedBy(picture, { type: 'image/jpeg', quality })
