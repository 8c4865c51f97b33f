/*
 * Tests the sign-on pages over real HTTP, against one service that is started once on a temporary
 * folder. The tests build on each other and must run in order: the first registers Ünal, and
 * nearly all later ones need that account. The forgotten password is changed to 'sun and dust'
 * near the end, and the last test logs in with it. Forms go through `team.fillIn`, which fetches
 * the page first for its ticket; other calls go through `team.ask`.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { forgottenPassword } from '../forgottenPassword.mjs'
import { password, startTeam } from '../testTeam'

/**
 * Not a constant, because the test of logging out stops this service and puts a restarted one in
 * its place.
 */
let team: Awaited<ReturnType<typeof startTeam>>
beforeAll(async () => {
  // The tests call from 127.0.0.1. Naming it as a proxy makes the service believe their
  // x-forwarded-for header, so that one machine can play several addresses.
  team = await startTeam(undefined, [], '127.0.0.1')
})
// The last test leaves a faked clock behind, even if it fails halfway. The service stops before
// its folder goes.
afterAll(async () => {
  vi.useRealTimers()
  await team.stop()
  await team.remove()
})

const me = { nickname: 'Ünal', password, email: 'Unal@office.example', phoneNumber: '0170 1' }

test('registering wants the code of the team and names that are free', async () => {
  const SMSVerifyCode = team.code
  // Fields given here win over those of `me`, so each call spoils just one thing. Without
  // SMSVerifyCode the form carries no code at all.
  const register = (fields: Record<string, string>, headers = {}) =>
    team.fillIn('phoneregister', { ...me, ...fields }, headers)
  expect((await register({ SMSVerifyCode: '000' })).tip).toMatch(/^This is not the code/)
  // Asking for a text message is answered before any field is looked at, with the hint about the
  // team's code.
  expect((await register({ _eventId_send: 'send' })).tip).toMatch(/^Ask whoever runs this server/)
  expect((await register({ SMSVerifyCode, nickname: '../anna' })).tip).toMatch(/^A username/)
  // `fillIn` spreads the fields after the ticket it has read, so 'old' replaces it. A ticket that
  // doesn't match its own signature is treated like one that has run out.
  expect((await register({ SMSVerifyCode, execution: 'old' })).tip).toMatch(/too long/)
  // Seven characters, one too few.
  expect((await register({ SMSVerifyCode, password: 'sieben7' })).tip).toMatch(/eight characters/)
  // Far beyond the 254 letters allowed. This is thrown as a Refusal and not returned as a tip, so
  // the test looks in the whole text. The length is checked after the code, which must therefore
  // be right.
  expect((await register({ SMSVerifyCode, email: 'x'.repeat(900_000) })).text).toMatch(/no e-mail address/)
  expect((await register({ SMSVerifyCode })).tip).toBe('')
  // The address differs from the registered one in its case alone and still counts as taken. The
  // empty phone number keeps that from being the reason.
  const taken = { SMSVerifyCode, nickname: 'other', phoneNumber: '', email: 'unal@OFFICE.example' }
  expect((await register(taken, { 'accept-language': 'xx,fr-CA;q=0.9,en' })).tip).toMatch(/déjà inscrit/)
  const { cookie } = await team.fillIn('login', { username: 'ünal', password })
  const { name: id } = await (await team.ask('web/mycontent/account.rjson', { cookie })).json()
  // Neither somebody's id nor this name may become a nickname. E-mail and phone are empty so that
  // they can't cause the refusal.
  for (const nickname of [id, 'Quorvi.articles'])
    expect((await register({ SMSVerifyCode, nickname, email: '', phoneNumber: '' })).tip).toMatch(/^Somebody/)
})

test.each([
  ['Ünаl', /looks the same/],
  ['Ün\u200bal', /looks the same/],
  ['Quоrvi.articles', /looks the same/],
  ['\u202elanÜ', /can’t contain/],
  ['\u200b', /can’t contain/],
  ['Unal', ''],
  ['Işıl Öztürk', ''],
  ['محمد', ''],
  ['王伟', ''],
  ['Анна', ''],
])('somebody wants to be called %j', async (nickname, answer) => {
  const { tip } = await team.fillIn('phoneregister', { nickname, password, SMSVerifyCode: team.code })
  // An empty string would match every tip, so names that should pass are held to a tip that is
  // empty.
  expect(tip).toMatch(answer || /^$/)
})

test('wrong codes stop neither colleagues at the same address nor anybody elsewhere, but whoever guesses', async () => {
  const register = async (nickname: string, SMSVerifyCode: string, from = '10.0.0.1') =>
    (await team.fillIn('phoneregister', { nickname, password, SMSVerifyCode }, { 'x-forwarded-for': from }))
      .tip
  // Tries are checked before the code. After six wrong ones even the right code doesn't help this
  // name, while a colleague at the same address gets in, and that success forgives the address.
  for (let number = 0; number < 6; number++) await register('clumsy', '0')
  expect(await register('clumsy', team.code)).toMatch(/^Too many/)
  expect(await register('colleague', team.code)).toBe('')
  // A new name each time escapes the count of one person, but 32 tries exceed the 30 that an
  // address has. Another address has its own count.
  for (let number = 0; number < 32; number++) await register(`guess ${number}`, '0')
  expect(await register('thief', team.code)).toMatch(/^Too many/)
  expect(await register('guest', team.code, '10.0.0.2')).toBe('')
})

test('people log in with any of their names, and the application knows a wrong password in every language', async () => {
  const logIn = (username: string, password: string, language = 'tr') =>
    team.fillIn('login', { username, password }, { 'accept-language': language })
  for (const name of [me.nickname, me.email, me.phoneNumber])
    expect((await logIn(name, password)).cookie).toMatch(/^quorvi=/)
  // The call asks for Turkish, yet the tip keeps its fixed English wording, by which the
  // application knows it. People read the translated alert in the page.
  expect(await logIn('Ünal', 'x')).toMatchObject({ tip: 'account not exist or password error', cookie: '' })
  expect((await logIn('nobody', password)).text).toMatch(/role="alert">Hesap bulunamadı/)
})

test.each([
  ['https://gis.example.org', true],
  ['http://localhost:8080', false],
])('behind another server, a session that begins at %s is for https alone: %s', async (origin, is) => {
  // Both calls reach the service over plain http. Just the Origin header differs, and it decides
  // whether the cookie is marked Secure.
  const { isForHttpsAlone } = await team.fillIn('login', { username: 'Ünal', password }, { origin })
  expect(isForHttpsAlone).toBe(is)
})

test('whoever logs out is out, also with a copy of the cookie and after a restart', async () => {
  const logIn = async (cookie = '') => {
    const body = { username: 'Ünal', password }
    return (await team.fillIn('login', body, { cookie })).cookie
  }
  const isIn = async (cookie: string) =>
    (await team.ask('web/mycontent/datas.rjson', { cookie })).status === 200
  const [tablet, phone] = [await logIn(), await logIn()]
  // Logging in with the tablet's cookie ties both sessions together: logging out with the later
  // one ends the tablet's too, but not the phone's.
  const later = await logIn(tablet)
  await team.ask('web/logout.json', { method: 'POST', cookie: later })
  const areIn = () => Promise.all([tablet, later, phone].map(isIn))
  expect(await areIn()).toEqual([false, false, true])
  await team.stop()
  // The same folder again, so sessions that ended must have been recorded there and not just in
  // memory.
  team = await startTeam(team.folder, [], '127.0.0.1')
  expect(await areIn()).toEqual([false, false, true])
})

test('colleagues find people by each of their names, learn none of the other ones, and strangers find nobody', async () => {
  const { cookie } = await team.fillIn('login', { username: 'Ünal', password })
  const other = await team.newUser('curious')
  const find = async (cookie: string) =>
    (await team.ask('web/users/online.json?nickname=unal@office.example', { cookie })).json()
  // toEqual fails on additional keys, so a colleague who gets the e-mail address or phone number
  // would break this.
  const found = { name: expect.any(String), nickname: 'Ünal' }
  expect(await find(other)).toEqual(found)
  expect(await find(cookie)).toEqual({ ...found, email: me.email, phoneNumber: me.phoneNumber })
  expect(await find('')).toEqual({ succeed: false, errorMsg: 'Log in first' })
})

test('a forgotten password is set anew with a code that works once, and old sessions end', async () => {
  const { cookie } = await team.fillIn('login', { username: 'Ünal', password })
  const isIn = async () => (await team.ask('web/mycontent/datas.rjson', { cookie })).status === 200
  expect(await isIn()).toBe(true)
  // This works on the folder directly, while the service is running, and the service must accept
  // the code without a restart.
  await expect(forgottenPassword(team.folder, 'nobody')).rejects.toThrow('nobody')
  const code = await forgottenPassword(team.folder, 'ünal')
  const change = (fields: object) =>
    team.fillIn('password', { username: 'Ünal', code, password: 'sun and dust', ...fields })
  // The team's code can't set a password, and this failed try doesn't use up the real code. The
  // next call spends it, so the third is refused.
  expect((await change({ code: team.code })).tip).toMatch(/wrong/)
  expect((await change({})).tip).toBe('')
  expect((await change({ password: 'wind and sand' })).tip).toMatch(/wrong/)
  expect(await isIn()).toBe(false)
  expect((await team.fillIn('login', { username: 'Ünal', password: 'sun and dust' })).cookie).toMatch(
    /^quorvi=/,
  )
})

test('whoever guesses must wait, and may go on later', async () => {
  const logIn = (password: string) => team.fillIn('login', { username: 'Ünal', password })
  // Slow hashes would use up the wait.
  vi.useFakeTimers({ toFake: ['Date'] })
  // Five wrong guesses at once make even the right password wait. With Date standing still, the
  // wait can't run out before the next line; three seconds later the same password is accepted.
  await Promise.all(Array.from({ length: 5 }, () => logIn('guess')))
  expect((await logIn('sun and dust')).tip).toMatch(/^Too many tries/)
  vi.setSystemTime(Date.now() + 3000)
  expect((await logIn('sun and dust')).cookie).toMatch(/^quorvi=/)
})
