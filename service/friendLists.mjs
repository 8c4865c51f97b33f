import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { friendListNames } from '../src/conversation/friendListNames.js'
import { isGroup, makerOf } from './isHonest.mjs'

/** Bytes of a list. Anything can be kept under its name. */
const longest = 2 ** 22

/**
 * Whose letters people take: their application turns away those of all others. It keeps the list of their friends and
 * groups among their data.
 * @param {import('./itemRights.mjs').DataItems} items
 * @param {string} files where the data lie
 */
export function friendLists(items, files) {
  /** @param {import('./dataRecord.mjs').DataItem} item */
  async function read({ id, size }) {
    const text = size <= longest ? await readFile(join(files, id), 'utf8').catch(() => '') : ''
    try {
      const { userInfo = [], groupInfo = [] } = JSON.parse(text)
      return {
        friends: userInfo
          .filter((/** @type {any} */ one) => one.info.isFriend)
          .map((/** @type {any} */ { id }) => id),
        groups: groupInfo.map((/** @type {any} */ { id }) => id),
      }
    } catch {
      return { friends: [], groups: [] }
    }
  }

  /**
   * Those of `users` who take what `sender` writes to them, or to a group.
   * @param {string[]} users @param {string} sender @param {string} talk
   */
  return async function takers(users, sender, talk) {
    /** @type {Map<string, import('./dataRecord.mjs').DataItem>} */
    const newest = new Map()
    for (const item of items.all())
      if (friendListNames.includes(item.fileName) && users.includes(item.userName))
        if (item.createTime >= (newest.get(item.userName)?.createTime ?? 0)) newest.set(item.userName, item)
    const taking = users.map(async (user) => {
      const item = newest.get(user)
      const { friends, groups } = item ? await read(item) : { friends: [], groups: [] }
      // Whom a friend has just put into a group learns of the group once the application is open again.
      const known = isGroup(talk) ? [sender, makerOf(talk)] : [sender]
      return groups.includes(talk) || known.some((one) => friends.includes(one)) ? user : []
    })
    return (await Promise.all(taking)).flat()
  }
}
