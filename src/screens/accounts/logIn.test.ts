import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { OOnlineService, OZandorService } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { loadLanguage } from '@/language'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { logOut, setImportItem, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { pageInNode } from '../../../journeys/fixtures/pageInNode'
import { portalPassword, startPortal } from '../../../journeys/fixtures/portalServer'
import { password, startTeam } from '../../../service/testTeam'
import { logInOnline } from './logInOnline'
import { logInToPortal } from './logInToPortal'
import { type Account, currentAccount, logInAgain } from './session'
import { switchTo } from './switchTo'

vi.mock('@/platform/storage/keyValueStore', async (original) => {
  const real = await original<typeof import('@/platform/storage/keyValueStore')>()
  return { ...real, browserKeyValueStore: real.memoryKeyValueStore }
})
vi.mock('@/platform/network', () => ({ network: { isReachable: () => true } }))

let team: Awaited<ReturnType<typeof startTeam>>
let portal: Awaited<ReturnType<typeof startPortal>>
const phone = '13800000001'
const online = (userName: string) => logInOnline({ isEmail: userName !== phone, userName, password })
const toPortal = (userName: string) =>
  logInToPortal({ url: portal.address, userName, password: portalPassword(userName) })

beforeAll(async () => {
  portal = await startPortal()
  team = await startTeam(undefined, [portal.server])
  pageInNode(team.address)
  const device = new DeviceFiles(memoryStore())
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  let users: unknown[] = []
  fakeService('ConfigUtils', {
    getUsers: () => users,
    recordUsers: (next: unknown[]) => {
      users = next
      return true
    },
  })
  fakeService('OMap', { closeWorkspace: () => true, openWorkspace: () => true })
  await loadLanguage('EN')
  GLOBAL.language = 'EN'
  await team.newUser('bob')
  const anna = { nickname: 'anna', phoneNumber: phone, password }
  await team.fillIn('phoneregister', { ...anna, SMSVerifyCode: team.code })
})
beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
})
afterAll(async () => {
  vi.unstubAllGlobals()
  portal.stop()
  await team.stop()
  await team.remove()
})

test('an anna of the team and one of a portal have folders of their own, by whichever name they come', async () => {
  const enter = async (login: Promise<string | undefined>) => {
    expect(await login).toBeUndefined()
    expect(await logInAgain()).toBe(true)
    return currentAccount().userName
  }
  expect(await enter(online('anna'))).toBe('anna')
  expect(await files.exists('/Quorvi/User/anna/Data/Map')).toBe(true)
  expect(await enter(toPortal('anna'))).toBe('anna_1')
  expect(await enter(online(phone))).toBe('anna')
  await store.dispatch(logOut())
  expect(await enter(toPortal('anna'))).toBe('anna_1')
  expect(await enter(toPortal('Customer'))).toBe('Customer_1')
  expect(await enter(toPortal('../anna'))).toBe('../anna')
  expect(await files.exists('/Quorvi/User/..%2Fanna/Data/Map')).toBe(true)
})

test('whose session has ended logs in again, and nobody else does', async () => {
  await online('anna')
  expect(await online('anna')).toMatch('already logged in')
  await OOnlineService.logout()
  expect(await online('anna')).toBeUndefined()
  expect(await online('anna')).toMatch('already logged in')
})

test('after a login that came to nothing the services know again who is at work', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true })
  await online('anna')
  const { login } = OOnlineService
  const logins = vi.spyOn(OOnlineService, 'login')
  const isLetIn = new Promise<void>((letIn) => {
    // The service lets bob in, and its answer never arrives.
    logins.mockImplementationOnce(async (...account) => {
      await login(...account)
      letIn()
      return new Promise(() => {})
    })
  })
  const answer = online('bob')
  await isLetIn
  await vi.advanceTimersByTimeAsync(40_000)
  expect(await answer).toMatch('Login timeout')
  expect(currentAccount().userName).toBe('anna')
  await vi.waitFor(() => expect(logins).toHaveBeenLastCalledWith('anna', password))
  expect(await logins.mock.results.at(-1)?.value).toBe(true)

  // A portal that says nothing about the account.
  vi.spyOn(OZandorService, 'getMyAccount').mockResolvedValueOnce(undefined)
  const ends = vi.spyOn(OZandorService, 'logout')
  expect(await toPortal('bob')).toBe('Failed to Login')
  expect(ends).toHaveBeenCalledOnce()
  expect(currentAccount().userName).toBe('anna')
})

test('nobody comes or goes while something is imported for, or sent by, whoever is at work', async () => {
  await online('anna')
  await store.dispatch(setImportItem({ item: 'Roads' }))
  const isRefused = /^Data is still being imported/
  expect(await online('bob')).toMatch(isRefused)
  expect(await toPortal('bob')).toMatch(isRefused)
  expect(await switchTo({ ...currentAccount(), userName: 'bob' } as Account)).toMatch(isRefused)
  await store.dispatch(logOut())
  expect(currentAccount().userName).toBe('anna')
  await store.dispatch(setImportItem(''))
  await store.dispatch(logOut())
  expect(currentAccount().userName).toBe('Customer')
})
