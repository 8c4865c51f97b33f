/*
 * Gives the data engine synchronous reads and writes at given offsets of files on disk, behind a
 * store whose own steps are asynchronous.
 */
import {
  closeSync,
  constants,
  fstatSync,
  fsyncSync,
  ftruncateSync,
  openSync,
  readSync,
  writeSync,
} from 'node:fs'
import { access, rename, rm } from 'node:fs/promises'
import type { DataHandle, DataStore } from '@/engine/data/storage/DataHandle'

function openFile(path: string): DataHandle {
  // A missing file is created and an existing one keeps its content; only the owner may read or
  // write a new one.
  const file = openSync(path, constants.O_RDWR | constants.O_CREAT, 0o600)
  return {
    getSize: () => fstatSync(file).size,
    read: (into, { at }) => readSync(file, into, 0, into.length, at),
    write: (bytes, { at }) => writeSync(file, bytes, 0, bytes.length, at),
    truncate: (size) => ftruncateSync(file, size),
    flush: () => fsyncSync(file),
    close: () => closeSync(file),
  }
}

/** Data files on the disk of a server. They are copies, made anew after a crash. */
export const diskStore: DataStore = {
  exists: (path) =>
    access(path).then(
      () => true,
      () => false,
    ),
  open: async (path) => openFile(path),
  remove: (path) => rm(path, { force: true }),
  move: rename,
  unfinished: async () => [],
}
