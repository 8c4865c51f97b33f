import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { forgottenPassword } from '../forgottenPassword.mjs'
import { startTeam } from '../testTeam'

let team: Awaited<ReturnType<typeof startTeam>>
beforeAll(async () => {
  team = await startTeam()
})
afterAll(async () => {
  vi.useRealTimers()
  await team.stop()
  await team.remove()
})

const me = { nickname: 'Ünal', password: 'pw', email: 'Unal@office.example', phoneNumber: '0170 1' }

test('registering wants the code of the team and names that are free', async () => {
  const SMSVerifyCode = team.code
  const register = (fields: Record<string, string>, headers = {}) =>
    team.fillIn('phoneregister', { ...me, ...fields }, headers)
  expect((await register({ SMSVerifyCode: '000' })).tip).toMatch(/^This is not the code/)
  expect((await register({ _eventId_send: 'send' })).tip).toMatch(/^Ask whoever runs this server/)
  expect((await register({ SMSVerifyCode, nickname: '../anna' })).tip).toMatch(/^A username/)
  expect((await register({ SMSVerifyCode, execution: 'old' })).tip).toMatch(/too long/)
  expect((await register({ SMSVerifyCode })).tip).toBe('')
  const taken = { SMSVerifyCode, nickname: 'other', phoneNumber: '', email: 'unal@OFFICE.example' }
  expect((await register(taken, { 'accept-language': 'xx,fr-CA;q=0.9,en' })).tip).toMatch(/déjà inscrit/)
  const { name: id } = await (await team.ask('web/users/online.json?nickname=ünal')).json()
  for (const nickname of [id, 'Quorvi.articles'])
    expect((await register({ SMSVerifyCode, nickname, email: '', phoneNumber: '' })).tip).toMatch(/^Somebody/)
})

test('people log in with any of their names, and the application knows a wrong password in every language', async () => {
  const logIn = (username: string, password: string, language = 'tr') =>
    team.fillIn('login', { username, password }, { 'accept-language': language })
  for (const name of [me.nickname, me.email, me.phoneNumber])
    expect((await logIn(name, 'pw')).cookie).toMatch(/^quorvi=/)
  expect(await logIn('Ünal', 'x')).toMatchObject({ tip: 'account not exist or password error', cookie: '' })
  expect((await logIn('nobody', 'pw')).text).toMatch(/role="alert">Hesap bulunamadı/)
})

test('a forgotten password is set anew with a code that works once, and old sessions end', async () => {
  const { cookie } = await team.fillIn('login', { username: 'Ünal', password: 'pw' })
  const isIn = async () => (await team.ask('web/mycontent/datas.rjson', { cookie })).status === 200
  expect(await isIn()).toBe(true)
  await expect(forgottenPassword(team.folder, 'nobody')).rejects.toThrow('nobody')
  const code = await forgottenPassword(team.folder, 'ünal')
  const change = (fields: object) =>
    team.fillIn('password', { username: 'Ünal', code, password: 'new', ...fields })
  expect((await change({ code: team.code })).tip).toMatch(/wrong/)
  expect((await change({})).tip).toBe('')
  expect((await change({ password: 'again' })).tip).toMatch(/wrong/)
  expect(await isIn()).toBe(false)
  expect((await team.fillIn('login', { username: 'Ünal', password: 'new' })).cookie).toMatch(/^quorvi=/)
})

test('whoever guesses must wait, and may go on later', async () => {
  const logIn = (password: string) => team.fillIn('login', { username: 'Ünal', password })
  await Promise.all(Array.from({ length: 5 }, () => logIn('guess')))
  expect((await logIn('new')).tip).toMatch(/^Too many tries/)
  vi.useFakeTimers({ now: Date.now() + 3000, toFake: ['Date'] })
  expect((await logIn('new')).cookie).toMatch(/^quorvi=/)
})
