import { join } from 'node:path'
import { sizeOfOwn } from './agingFolder.mjs'
import { roomOf } from './dataRecord.mjs'
import { sentBy } from './waitingLetters.mjs'

/**
 * All that lies here of an account: its files, those and the letters on their way in the chat, and what its analyses
 * have made.
 * @param {string} folder
 * @param {import('./dataRecord.mjs').DataItem[]} items everybody's
 * @param {import('./waitingLetters.mjs').WaitingLetters[]} letters everybody's
 * @param {string} owner
 */
export async function bytesKept(folder, items, letters, owner) {
  const files = items.filter(({ userName }) => userName === owner).map(roomOf)
  const others = ['relay', 'analyses'].map((name) => sizeOfOwn(join(folder, name), owner))
  return [...files, ...(await Promise.all(others))].reduce((sum, size) => sum + size, sentBy(letters, owner))
}
