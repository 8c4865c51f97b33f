import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { findAccount } from './accounts.mjs'
import { bytesKept } from './bytesKept.mjs'
import { readRecords } from './records.mjs'

/**
 * What whoever runs a team's service asks of it from outside, while it runs or not: only who can read and write its folder
 * can do so.
 * @typedef {import('./accounts.mjs').Account} Account
 */

/** @returns {Promise<any[]>} */
const read = async (/** @type {string} */ folder, /** @type {string} */ kind) => [
  ...(await readRecords(join(folder, kind))).records.values(),
]
/** @type {(folder: string) => Promise<Account[]>} */
const readAccounts = (folder) => read(folder, 'accounts')
/** @type {(folder: string) => Promise<import('./dataRecord.mjs').DataItem[]>} */
const readItems = (folder) => read(folder, 'datas')
/** @type {(folder: string) => Promise<import('./waitingLetters.mjs').WaitingLetters[]>} */
const readLetters = (folder) => read(folder, 'letters')

export async function findPerson(/** @type {string} */ folder, /** @type {string} */ name) {
  const account = findAccount(await readAccounts(folder), name)
  if (!account) throw new Error(`Nobody in ${folder} is called “${name}”.`)
  return account
}

/** Everybody who has an account, by name, with how much of theirs lies here. */
export async function listPeople(/** @type {string} */ folder) {
  const items = await readItems(folder)
  const letters = await readLetters(folder)
  const accounts = await readAccounts(folder)
  const people = accounts
    .toSorted((one, other) => one.nickname.localeCompare(other.nickname))
    .map(async ({ id, nickname, email, phoneNumber }) => {
      const files = items.filter(({ userName }) => userName === id).length
      const megabytes = Number(((await bytesKept(folder, items, letters, id)) / 1e6).toFixed(1))
      return { nickname, email, phoneNumber, files, megabytes }
    })
  return Promise.all(people)
}

/** Each file in it is called after the id of an account that the service is to close. */
export const leavingFolder = (/** @type {string} */ folder) => join(folder, 'leaving')

/** Also what somebody has shared has to be gone. */
async function isClosed(/** @type {string} */ folder, /** @type {string} */ id) {
  const isThere = (await readAccounts(folder)).some((account) => account.id === id)
  return !isThere && (await readItems(folder)).every(({ userName }) => userName !== id)
}

/** False after `timeLimit` ms: the service doesn't run, and closes the account when it starts. */
export async function closeAccount(
  /** @type {string} */ folder,
  /** @type {string} */ name,
  timeLimit = 10_000,
) {
  const { id } = await findPerson(folder, name)
  await mkdir(leavingFolder(folder), { recursive: true, mode: 0o700 })
  await writeFile(join(leavingFolder(folder), id), '')
  for (const end = Date.now() + timeLimit; Date.now() < end; ) {
    await new Promise((resolve) => setTimeout(resolve, 200))
    if (await isClosed(folder, id)) return true
  }
  return false
}
