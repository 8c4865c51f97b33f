/*
 * Runs OnlineServicesUtils and the bridge's services against a team service and a portal that are
 * started for these tests, so requests travel the whole way and back. Files come from one device
 * in memory. The tests build on each other and need their order: the first registers and logs in
 * Ann, whose session the uploads use until the logout test ends it. The portal tests then follow
 * the same pattern with a login, work on data and a logout.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { OOnlineService, OZandorService } from '@/bridge/EngineBridge'
import { settings } from '@/constants/settings'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { onlineService } from '@/platform/onlineService'
import type { Channel } from '@/platform/worker/channel'
import { pageInNode } from '../../journeys/fixtures/pageInNode'
import { portalPassword, startPortal } from '../../journeys/fixtures/portalServer'
import { startTeam } from '../../service/testTeam'
import { FetchUtils } from './FetchUtils'
import { OnlineServicesUtils } from './OnlineServicesUtils'
import { publishedFiles } from './publishedFiles'
import { request } from './request'

// Without a team service, getDataInfoByUrl returns an empty record before it asks anything, and
// the search by FetchUtils below would find nothing.
vi.mock('./teamService', () => ({ hasTeamService: () => true }))

let team: Awaited<ReturnType<typeof startTeam>>
let portal: Awaited<ReturnType<typeof startPortal>>
const service = new OnlineServicesUtils('online')
/**
 * The password holds "&", "=", a space and "ü", which would break the form if any step sent it
 * without encoding.
 */
const ann = { nickname: 'Ann', email: 'ann@site.example', phoneNumber: '13800000001', password: 'p&q=ü mud' }

beforeAll(async () => {
  // The portal has to be up first, because the team service is started with its server. The page
  // is then set up with the address of the team service.
  portal = await startPortal()
  team = await startTeam(undefined, [portal.server])
  pageInNode(team.address)
  const device = new DeviceFiles(memoryStore())
  attachFiles({ service: () => device } as unknown as Channel)
  // These five characters are the size that onBegin reports and the text that each download is
  // compared with.
  await files.write('/Quorvi/survey.zip', 'a map')
})
afterAll(async () => {
  vi.unstubAllGlobals()
  portal.stop()
  await team.stop()
  await team.remove()
})

test('somebody registers with the code of the team, and logs in with the right password only', async () => {
  const form = { ...ann, realName: '', company: '' }
  // Loads the form that register sends back with its hidden values. The refusal of the wrong code
  // brings a new form, which the second attempt uses, so the page needn't be loaded again.
  await service.loadPhoneRegisterPage()
  expect(await service.register('phone', { ...form, SMSVerifyCode: 'wrong' })).toMatch(/code/)
  expect(await service.register('phone', { ...form, SMSVerifyCode: team.code })).toBe(true)

  expect(await service.login('Ann', 'wrong', 'EMAIL_TYPE')).toBe('account not exist or password error')
  expect(await OOnlineService.login('Ann', 'wrong')).toBe('account not exist or password error')
  expect(await service.login('Ann', ann.password, 'EMAIL_TYPE')).toBe(true)
  expect(await OOnlineService.loginWithPhoneNumber(ann.phoneNumber, ann.password)).toBe(true)
  const { nickname, email, phoneNumber } = ann
  expect(await service.getUserInfo('Ann', true)).toMatchObject({ nickname, email, phoneNumber })
  settings.accountMailDomain = 'site.example'
  expect(await service.getUserInfo('Ann', true)).toMatchObject({ nickname, email: null })
  // The settings object is shared, so the domain is cleared again before other tests look up
  // users.
  settings.accountMailDomain = ''
  expect(await service.getUserInfo('Bo', true)).toBe(false)
})

test('a map goes up, is shared with everybody and comes down again', async () => {
  const steps: unknown[] = []
  const id = await service.uploadFile('/Quorvi/survey.zip', 'survey.zip', 'WORKSPACE', {
    onBegin: (begun) => steps.push(begun),
    onProgress: (percent) => steps.push(percent),
  })
  // onBegin must come before any progress, as it carries the id, and the last progress must be
  // 100. What lies between depends on the transfer and isn't checked.
  expect([steps[0], steps.at(-1)]).toEqual([{ id, size: 5 }, 100])
  const { userId } = (await service.getUserInfo('Ann', true)) as { userId: string }
  // An uploaded file is private until it is shared. getPublicDataByName answers an item only if
  // the total is exactly one, so none gives false.
  expect(await service.getPublicDataByName(userId, 'survey.zip')).toBe(false)
  expect(await service.setDatasShareConfig(String(id), true)).toBe(true)
  expect(await service.getPublicDataByName(userId, 'survey.zip')).toMatchObject({ id, nickname: 'Ann' })
  // Two types are sent as the list "[WORKSPACE,PQB]"; a single one would go in the separate `type`
  // field.
  expect(await service.getPublicDataByTypes(['WORKSPACE', 'PQB'])).toMatchObject({ total: 1 })

  // The download reports its end through a callback; used as the promise's resolver, onResult
  // makes that value awaitable.
  const end = await new Promise((onResult) =>
    OOnlineService.downloadFileWithCallBack('/Quorvi/back.zip', 'survey.zip', { onResult }),
  )
  expect(end).toBe(true)
  expect(await files.readText('/Quorvi/back.zip')).toBe('a map')

  expect(await OOnlineService.changeDataVisibility('survey.zip', false)).toBe(true)
  expect(await service.getPublicDataByName(userId, 'survey.zip')).toBe(false)
  expect(await OOnlineService.changeDataVisibility('other.zip', false)).toBe(false)
  // Leaves the account empty, which the next upload test relies on when it expects a.zip alone in
  // the list.
  expect(await OOnlineService.deleteData('survey.zip')).toBe(true)
  expect(JSON.parse(await OOnlineService.getDataList(1, 9))).toMatchObject({ total: 0 })
})

// Each call is wrapped in a function so that it runs within its test, after the setup and Ann's
// login. The "zandor" row needs its place before the portal login: without an address the client
// throws inside, and _getUploadId turns that into false.
test.each<[string, () => unknown, unknown]>([
  ['_obj2params', () => service._obj2params({ a: 'x y', b: '&' }), 'a=x%20y&b=%26'],
  ['getCookie', () => service.getCookie(), undefined],
  ['_getUploadId', () => service._getUploadId('plan.zip', 'WORKSPACE'), expect.stringMatching(/^\d{9}$/)],
  ['_getUploadId of nobody', () => new OnlineServicesUtils('zandor')._getUploadId('plan.zip', 'FILE'), false],
])('callers of the service get what %s answers', async (_, call, answer) => {
  expect(await call()).toEqual(answer)
})

test('two transfers at once hear only of themselves', async () => {
  const upload = (path: string, name: string) =>
    new Promise((onResult) => OOnlineService.uploadFile(path, name, { onResult }))
  // Both uploads start before either is awaited. The second file doesn't exist, so its false must
  // reach its own callback and leave the first result true.
  const results = [upload('/Quorvi/survey.zip', 'a.zip'), upload('/Quorvi/nothing.zip', 'b.zip')]
  expect(await Promise.all(results)).toEqual([true, false])
  // Only a.zip is listed: plan.zip from the table above got an id, but its content was never sent.
  expect(JSON.parse(await OOnlineService.getDataList(1, 9)).content).toMatchObject([{ fileName: 'a.zip' }])
})

test('all that a publisher offers is found, by the name that the publisher goes by', async () => {
  const names = Array.from({ length: 12 }, (_, number) => `rain${number}.zip`)
  // One upload after the other, so that the order in which they arrive is that of the names.
  for (const name of names) {
    const id = await service.uploadFile('/Quorvi/survey.zip', name, 'FILE')
    await service.setDatasShareConfig(String(id), true)
  }
  const found = await publishedFiles(onlineService, 'Ann', names)
  expect(found.map(({ fileName }) => fileName)).toEqual(names)
  await files.download('/Quorvi/rain.zip', found[11]!.url)
  expect(await files.readText('/Quorvi/rain.zip')).toBe('a map')

  // "rain11" occurs in just one of the twelve names, so the first hit is certain. FetchUtils
  // builds the address from the id, and it must equal the one that publishedFiles answers.
  expect(await FetchUtils.getFindUserDataUrl('Ann', 'rain11', '.zip')).toBe(found[11]!.url)
  expect(await request(found[11]!.url)).toBeUndefined()
  // The public list counts the twelve shared files; a.zip is still there but was never shared.
  expect(await request(`${onlineService}/web/datas.json`)).toMatchObject({ total: 12 })
})

test('the list of articles is read once whoever runs the service has written one', async () => {
  // Asking before the file exists gives nothing, and that answer must not stick: the article list
  // is written straight into the running service's folder and has to appear without a restart.
  expect(await OOnlineService.getOrvaneKnown()).toBeUndefined()
  await writeFile(join(team.folder, 'articles/zhidao.geojson'), '[]')
  expect(await OOnlineService.getOrvaneKnown()).toBe('[]')
})

test('whoever logged out without a network has nothing more here once there is one', async () => {
  const notes = new Map<string, string>()
  // A map stands in for the browser's storage, so that what is noted during the logout can still
  // be read by init.
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => notes.get(key),
    setItem: (key: string, value: string) => notes.set(key, value),
    removeItem: (key: string) => notes.delete(key),
  })
  // Only the next request fails; later ones reach the service again.
  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('No network'))
  await expect(OOnlineService.logout()).rejects.toMatchObject({ code: 'unreachable' })
  // The logout never arrived, so the session still works here. Once init has run with a network,
  // the same request is refused with 401.
  expect(await OOnlineService.getDataList(1, 9)).toContain('rain11.zip')
  await OOnlineService.init()
  await expect(OOnlineService.getDataList(1, 9)).rejects.toThrow('401')
})

test('a portal is found with the address as it was typed, and refuses a wrong password', async () => {
  expect(OZandorService.getZandorUrl()).toBeUndefined()
  // The three logins have different answers: false when the portal can't be reached, its own
  // message when it refuses the password, and true on success.
  expect(await OZandorService.login('127.0.0.1:1', 'eve', 'any')).toBe(false)
  expect(await OZandorService.login(portal.address, 'eve', 'wrong')).toBe('登陆失败:请检查用户名和密码')
  expect(await OZandorService.login(portal.address, 'eve', portalPassword('eve'))).toBe(true)
  expect(JSON.parse((await OZandorService.getMyAccount()) ?? '')).toMatchObject({
    email: 'eve@portal.example',
  })
})

test('data of a portal is sent, shared, published and deleted', async () => {
  // The client needs no login of its own, since it uses the portal address and session that the
  // previous test left behind.
  const client = new OnlineServicesUtils('zandor')
  expect(await OZandorService.uploadData('/Quorvi/survey.zip', 'survey.zip')).toBe(true)
  // A failed lookup would become the text "undefined" here and show up as a failed share in the
  // next step.
  const id = String(await client.getDataIdByName('survey.zip'))
  expect(await client.setDatasShareConfig(id, true)).toBe(true)
  expect(await client.getPublicDataByName('eve', 'survey.zip')).toMatchObject({ id })
  expect(await OZandorService.downloadMyDataByName('/Quorvi/own.zip', 'survey.zip', () => {})).toBe(true)
  expect(await files.readText('/Quorvi/own.zip')).toBe('a map')

  // Publishing turns the data item into a service with an id of its own, which is why that id is
  // read from the list of services.
  expect(await client.publishService(id)).toBe(true)
  const [published] = JSON.parse(await OZandorService.getMyServices(1, 9)).content
  expect(await client.setServicesShareConfig(published.id, true)).toBe(true)
  // Sharing a service shows as a READ permission in its settings.
  expect(await client.getService(published.id)).toMatchObject({
    authorizeSetting: [{ permissionType: 'READ' }],
  })
  // Service and data item are deleted separately, each by its own id.
  expect(await OZandorService.deleteMyService(published.id)).toBe(true)
  expect(await OZandorService.deleteMyData(id)).toBe(true)
  expect(JSON.parse(await OZandorService.getMyDatas(1, 9))).toMatchObject({ total: 0 })
})

test('whoever logged out of a portal has nothing more there, but its address is still known', async () => {
  await OZandorService.logout()
  await expect(OZandorService.getMyDatas(1, 9)).rejects.toThrow('401')
  // Logging out ends the session but keeps the address, so getZandorUrl still answers it.
  expect(OZandorService.getZandorUrl()).toBe(portal.address)
})
