import { longestFileName } from '../src/platform/limits.js'

/** Names become files and folders on other devices, some of them without their ending. So only plain ones come in. */
export const isPlainName = (/** @type {unknown} */ name) =>
  typeof name === 'string' &&
  /^[^\\/:*?"<>|\p{Cc}\p{Cs}]+$/u.test(name) &&
  !/^[\s.]*(\.[^.]*)?$/.test(name) &&
  Buffer.byteLength(name) <= longestFileName
