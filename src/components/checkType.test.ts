/*
 * Checks which paths count as video, photo or neither.
 */
import { expect, test } from 'vitest'
import { getMediaTypeByPath } from './checkType'

// "/video/a.txt" gives '' because the folder pattern wants a character before its first slash.
test.each([
  ['/sdcard/DCIM/a.MP4', 'video'],
  ['/sdcard/video/a.txt', 'video'],
  ['/video/a.txt', ''],
  ['/Quorvi/Common/Images/wells', 'photo'],
  ['photo.JPEG', 'photo'],
  ['notes.pdf', ''],
])('%s is "%s"', (path, kind) => {
  expect(getMediaTypeByPath(path)).toBe(kind)
})
