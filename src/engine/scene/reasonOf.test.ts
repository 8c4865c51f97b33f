/*
 * Runs reasonOf over a table of errors, sources and network states and compares the one word it
 * answers. Some errors go in as they are, others through retold, which keeps nothing but their
 * text. Those rows hold only if withFileCode has written the code into the message and reasonOf
 * reads it back out.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { FileError } from '@/platform/files/FileError'
import { DataError } from '../data/DataError'
import { reasonOf, withFileCode } from './reasonOf'

const file = { path: '/Tower.glb' }
const server = { url: 'https://localhost/tiles.json' }
/** As the drawing library passes it on. */
const retold = (error: Error) => new Error(`Failed to load glTF\n${withFileCode(error).message}`)

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['that is damaged', new Error('Failed to load glTF'), file, true, 'damaged'],
  ['that has gone', retold(new FileError('not-found', 'x')), file, true, 'missing'],
  ['whose data have gone', new DataError('NotFound', 'x'), file, true, 'missing'],
  ['that the device reads slowly', retold(new FileError('no-answer', 'x')), file, true, 'late'],
  ['that is still being written', new FileError('busy', 'x'), file, true, 'late'],
  [
    'that needs a script',
    new TypeError('Failed to fetch dynamically imported module'),
    file,
    false,
    'offline',
  ],
  ['of a silent server', new Error('x'), server, true, 'silent'],
  ['of a server, without a network', new Error('x'), server, false, 'offline'],
])('of a layer %s the right thing is said', (_, error, source, onLine, reason) => {
  // The two server rows differ only in this flag, and so get 'silent' and 'offline'.
  vi.stubGlobal('navigator', { onLine })
  expect(reasonOf(error, { source })).toBe(reason)
})
