/*
 * Tests how accounts are found, guesses counted and passwords hashed. The first test drives the
 * desk over records held in a map, with an address that it changes between calls. The other two
 * check, by the clock and by what ends first, that long names and many hashes don't hold up the
 * rest.
 */
import { readFile } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { expect, test } from 'vitest'
import { type Account, accountDesk, findAccount } from './accounts.mjs'
import { secretHash } from './secretHash.mjs'

test('made-up names free nobody who was stopped for guessing, and who was guessed goes on elsewhere', async () => {
  const accounts = new Map<string, Account>()
  const records = {
    get: (id: string) => accounts.get(id),
    all: () => [...accounts.values()],
    put: async (account: Account) => void accounts.set(account.id, account),
    remove: async () => {},
    close: async () => {},
  }
  let address = 'of a thief'
  // No session is known here, so no login can skip the count of guesses.
  const desk = accountDesk(records, { caller: () => undefined }, 'key', () => address)
  await desk.register({ nickname: 'anna', email: '', phoneNumber: '', password: 'rain and mud' })
  const request = {} as IncomingMessage
  const logIn = () => desk.logIn('anna', 'guess', request)
  const takeCode = (name: string) => desk.changePassword(name, '0000000000', 'mine from now on', request)
  for (let guess = 0; guess < 5; guess++) await Promise.all([logIn(), takeCode('anna')])
  // Nobody has these names, so they all count for the address alone, apart from what is counted
  // for anna there.
  for (let number = 0; number < 10_001; number++) await takeCode(`made up ${number}`)
  expect([await logIn(), await takeCode('anna')]).toEqual(['wait', 'wait'])
  address = 'of anna'
  // Her id with a new address is a new guesser, and the few tries so far are far below the 1000
  // for the whole account.
  expect(await takeCode('anna')).toBe('wrong')
  expect(await desk.logIn('anna', 'rain and mud', request)).toMatchObject({ nickname: 'anna' })
})

test('a stranger’s endless name keeps nobody waiting', () => {
  const about = { email: '', phoneNumber: '', salt: '', hash: '' }
  const accounts = Array.from({ length: 3000 }, (_, id) => ({
    id: `${id}`,
    nickname: `anna ${id}`,
    ...about,
  }))
  const begun = Date.now()
  expect(findAccount(accounts, 'É'.repeat(400_000))).toBeUndefined()
  expect(findAccount(accounts, 'ANNA 2999')).toBe(accounts[2999])
  expect(Date.now() - begun).toBeLessThan(1000)
})

test('files are read while many people log in', async () => {
  let done = 0
  const all = Array.from({ length: 16 }, () => secretHash('rain and mud', 'salt').then(() => done++))
  await readFile('package.json')
  expect(done).toBeLessThan(4)
  await Promise.all(all)
})
