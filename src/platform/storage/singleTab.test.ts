/*
 * A second channel of the same name answers the question, which aborts the wait for the lock and
 * settles the claim as taken.
 */
import { expect, test, vi } from 'vitest'
import { claimDevice } from './singleTab'

test('a tab learns that another one works, also when the browser leaves its request for the lock unanswered', async () => {
  vi.stubGlobal('navigator', { locks: { request: () => new Promise(() => {}) } })
  const other = new BroadcastChannel('quorvi-tab')
  other.onmessage = () => other.postMessage('a tab does')
  expect((await claimDevice()).state).toBe('taken')
  other.close()
})
