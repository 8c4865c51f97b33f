import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { OOnlineService } from '@/bridge/EngineBridge'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { pageInNode } from '../../journeys/fixtures/pageInNode'
import { teamInNode } from '../../journeys/fixtures/teamInNode'
import { OnlineServicesUtils } from './OnlineServicesUtils'

let team: Awaited<ReturnType<typeof teamInNode>>
const service = new OnlineServicesUtils('online')
const ann = { nickname: 'Ann', email: 'ann@site.example', phoneNumber: '13800000001', password: 'p&q=ü' }

beforeAll(async () => {
  team = await teamInNode()
  pageInNode(team.address)
  const device = new DeviceFiles(memoryStore())
  attachFiles({ service: () => device } as unknown as Channel)
  await files.write('/Quorvi/survey.zip', 'a map')
})
afterAll(async () => {
  vi.unstubAllGlobals()
  await team.close()
})

test('somebody registers with the code of the team, and logs in with the right password only', async () => {
  const form = { ...ann, realName: '', company: '' }
  await service.loadPhoneRegisterPage()
  expect(await service.register('phone', { ...form, SMSVerifyCode: 'wrong' })).toContain('code of the team')
  expect(await service.register('phone', { ...form, SMSVerifyCode: team.code })).toBe(true)

  expect(await service.login('Ann', 'wrong', 'EMAIL_TYPE')).toBe('用户名或用户密码错误')
  expect(await OOnlineService.login('Ann', 'wrong')).toBe('用户名或用户密码错误')
  expect(await service.login('Ann', ann.password, 'EMAIL_TYPE')).toBe(true)
  expect(await OOnlineService.loginWithPhoneNumber(ann.phoneNumber, ann.password)).toBe(true)
  const { nickname, email, phoneNumber } = ann
  expect(await service.getUserInfo('Ann', true)).toMatchObject({ nickname, email, phoneNumber })
  expect(await service.getUserInfo('Bo', true)).toBe(false)
})

test('a map goes up, is shared with everybody and comes down again', async () => {
  const steps: number[] = []
  const onProgress = (percent: number) => steps.push(percent)
  const id = await service.uploadFile('/Quorvi/survey.zip', 'survey.zip', 'WORKSPACE', { onProgress })
  expect(steps.at(-1)).toBe(100)
  const { userId } = (await service.getUserInfo('Ann', true)) as { userId: string }
  expect(await service.getPublicDataByName(userId, 'survey.zip')).toBe(false)
  expect(await service.setDatasShareConfig(String(id), true)).toBe(true)
  expect(await service.getPublicDataByName(userId, 'survey.zip')).toMatchObject({ id, nickname: 'Ann' })
  expect(await service.getPublicDataByTypes(['WORKSPACE', 'PQB'])).toMatchObject({ total: 1 })

  const end = await new Promise((onResult) =>
    OOnlineService.downloadFileWithCallBack('/Quorvi/back.zip', 'survey.zip', { onResult }),
  )
  expect(end).toBe(true)
  expect(await files.readText('/Quorvi/back.zip')).toBe('a map')

  expect(await OOnlineService.deleteData('survey.zip')).toBe(true)
  expect(JSON.parse(await OOnlineService.getDataList(1, 9))).toMatchObject({ total: 0 })
})

test('two transfers at once hear only of themselves', async () => {
  const upload = (path: string, name: string) =>
    new Promise((onResult) => OOnlineService.uploadFile(path, name, { onResult }))
  const results = [upload('/Quorvi/survey.zip', 'a.zip'), upload('/Quorvi/nothing.zip', 'b.zip')]
  expect(await Promise.all(results)).toEqual([true, false])
  expect(JSON.parse(await OOnlineService.getDataList(1, 9)).content).toMatchObject([{ fileName: 'a.zip' }])
})

test('whoever logged out has nothing more here', async () => {
  await OOnlineService.logout()
  await expect(OOnlineService.getDataList(1, 9)).rejects.toThrow('401')
})
