import { join } from 'node:path'
import { sizeOfOwn } from './agingFolder.mjs'
import { roomOf } from './dataRecord.mjs'

/**
 * All that lies here of an account: its files, those on their way in the chat, and what its analyses have made.
 * @param {string} folder
 * @param {import('./dataRecord.mjs').DataItem[]} items everybody's
 * @param {string} owner
 */
export async function bytesKept(folder, items, owner) {
  const files = items.filter(({ userName }) => userName === owner).map(roomOf)
  const others = ['relay', 'analyses'].map((name) => sizeOfOwn(join(folder, name), owner))
  return [...files, ...(await Promise.all(others))].reduce((sum, size) => sum + size, 0)
}
