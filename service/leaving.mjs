import { existsSync } from 'node:fs'
import { mkdir, readdir, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { reachBroker } from './broker.mjs'
import { queueOf } from './chat.mjs'
import { leavingFolder } from './people.mjs'

/**
 * Closes accounts that are to be closed, now and while the service runs. Their files are nobody's then and lie in the folder
 * `closed`, until whoever runs the service deletes them. Answers how to stop.
 * @param {{
 *   folder: string,
 *   accounts: import('./accounts.mjs').Accounts,
 *   items: import('./itemRights.mjs').DataItems,
 *   groups: import('./chat.mjs').Groups,
 *   devices: import('./notices.mjs').Devices,
 *   removeData: (owner: { id: string }, item: { id: string }) => Promise<unknown>,
 *   startChat: () => Promise<{ address: string }>,
 *   letters: Pick<ReturnType<typeof import('./waitingLetters.mjs').waitingLetters>, 'forget'>,
 * }} service
 */
export async function letPeopleGo({
  folder,
  accounts,
  items,
  groups,
  devices,
  removeData,
  startChat,
  letters,
}) {
  const leaving = leavingFolder(folder)
  await mkdir(leaving, { recursive: true, mode: 0o700 })

  /** Each step can be taken again after a crash. */
  async function close(/** @type {string} */ id) {
    await accounts.remove(id)
    if (devices.get(id)) await devices.remove(id)
    for (const item of items.all().filter(({ userName }) => userName === id)) {
      const closed = join(folder, 'closed', item.nickname)
      await mkdir(closed, { recursive: true, mode: 0o700 })
      const file = join(folder, 'files', item.id)
      if (existsSync(file)) await rename(file, join(closed, `${item.id} ${item.fileName}`))
      await removeData({ id }, item)
    }
    for (const group of groups.all().filter(({ members }) => members.includes(id))) {
      const members = group.members.filter((member) => member !== id)
      if (members.length > 0) await groups.put({ ...group, members, gone: [...group.gone, id] })
      else await groups.remove(group.id)
    }
  }

  /** What is written to their groups would wait for them forever. */
  async function deleteLetters(/** @type {string} */ id) {
    await letters.forget(id)
    if (!existsSync(join(folder, 'broker'))) return
    const line = await reachBroker((await startChat()).address)
    const channel = (await line.createChannel()).on('error', () => {})
    await channel.deleteQueue(queueOf(id))
    await line.close()
  }

  const isSeen = new Set()
  async function look() {
    for (const id of await readdir(leaving)) {
      if (isSeen.has(id)) continue
      isSeen.add(id)
      const warn = (/** @type {Error} */ { message }) =>
        console.warn(`The account ${id} isn't closed wholly before the next start: ${message}`)
      const isClosed = await close(id).then(() => true, warn)
      // The broker may only be starting.
      if (isClosed)
        deleteLetters(id)
          .then(() => rm(join(leaving, id)))
          .catch(warn)
    }
  }
  let last = look()
  await last
  const timer = setInterval(() => {
    last = last.then(look).catch(() => {})
  }, 1000).unref()
  return () => {
    clearInterval(timer)
    return last
  }
}
