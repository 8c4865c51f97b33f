/*
 * Checks that `runSteps` gets past each way a step can fail, and reports the gaps in the order of
 * the steps.
 */
import { expect, test, vi } from 'vitest'
import { FileError } from '@/platform/files/FileError'
import { runSteps } from './runSteps'

test('a step that fails, refuses or never ends stops none of the others', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const ran: string[] = []
  const missing = await runSteps(
    [
      { gives: 'FOLDERS', run: () => Promise.reject(new FileError('no-room', 'The device is full')) },
      {
        gives: 'DEFAULT_DATA',
        run: () => {
          throw new Error('at once')
        },
      },
      { gives: 'ACCOUNTS', run: async () => false },
      { run: () => ran.push('version') },
      { gives: 'WORKSPACE', run: () => new Promise(() => {}) },
      { run: () => ran.push('orientation') },
    ],
    20,
  )
  // The full device replaces FOLDERS. WORKSPACE is given up after 20 ms, yet the step behind it
  // still runs, because it is called before the race with the time limit.
  expect(missing).toEqual(['DEVICE_FULL', 'DEFAULT_DATA', 'ACCOUNTS', 'WORKSPACE'])
  expect(ran).toEqual(['version', 'orientation'])
})
