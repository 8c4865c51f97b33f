import { createECDH } from 'node:crypto'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { noticePost } from './noticePost.mjs'
import { password, startTeam } from './testTeam'
import { encryptFor } from './webPush.mjs'

test('a browser can read what is encrypted for it: the example of the standard', () => {
  const own = createECDH('prime256v1')
  own.setPrivateKey('yfWPiYE-n46HLnH0KqZOF1fJJU3MYrct3AELtAQ-oRw', 'base64url')
  const browser = {
    p256dh: 'BCVxsr7N_eNgVRqvHtD0zTZsEc6-VV-JvLexhqUzORcxaOzi6-AYWXvTBHm4bjyPjs7Vd8pZGH6SRpkNtoIAiw4',
    auth: 'BTBZMqHH6r4Tts7J_aSIgg',
  }
  const salt = Buffer.from('DGv6ra1nlYgDCS1FRnbzlw', 'base64url')
  const sent = encryptFor(browser, 'When I grow up, I want to be a watermelon', salt, own)
  expect(sent.toString('base64url')).toBe(
    'DGv6ra1nlYgDCS1FRnbzlwAAEABBBP4z9KsN6nGRTbVYI_c7VJSPQTBtkgcy27mlmlMoZIIgDll6e3vCYLocInmYWAmS6TlzAC8wEqKK6PBru3jl7A_yl95bQpu6cVPTpK4Mqgkf1CXztLVBSt2Ks3oZwbuwXPXLWyouBWLVWGNWQexSgSxsj_Qulcy4a-fN',
  )
})

let team: Awaited<ReturnType<typeof startTeam>>
/** What push services are asked, and answer. */
const calls: string[] = []
let status = 201
beforeAll(async () => {
  team = await startTeam()
  // At first, open pages may only be on their way back.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 })
  const send = globalThis.fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, call) => {
    if (!String(address).startsWith('https:')) return send(address, call)
    calls.push(`${address} ${new Headers(call?.headers).get('Authorization')?.split(' ')[0]}`)
    return new Response(null, { status })
  })
})
afterAll(async () => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  await team.stop()
  await team.remove()
})

const post = async (path: string, cookie: string, content: object) =>
  team.ask(path, { method: 'POST', cookie, body: JSON.stringify(content) })

async function newUser(name: string) {
  const cookie = await team.newUser(name)
  const { name: id } = await (await team.ask('web/mycontent/account.rjson', { cookie })).json()
  return { name, cookie, id: id as string }
}
type User = Awaited<ReturnType<typeof newUser>>

/** As their devices keep it among their data. */
async function befriend({ cookie }: User, friend: User, isFriend: number) {
  const named = { fileName: 'friend.list.zip', type: 'FILE' }
  const { childID } = await (await post('web/mycontent/datas.rjson', cookie, named)).json()
  const body = new FormData()
  const list = { userInfo: [{ id: friend.id, info: { isFriend } }], groupInfo: [] }
  body.append('file', new Blob([JSON.stringify(list)]), 'friend.list.zip')
  await team.ask(`web/mycontent/datas/${childID}/upload.rjson`, { method: 'POST', cookie, body })
}

async function deviceOf({ cookie, id }: User, endpoint: string) {
  const { key } = await (await team.ask('v3/device', { cookie })).json()
  return { alias: id, endpoint, keys: { p256dh: key, auth: 'BTBZMqHH6r4Tts7J_aSIgg' } }
}

/** How many are told. */
async function write({ cookie, id, name }: User, to: User[], envelope: object = {}) {
  const user = { id, name, groupID: id }
  const letter = { type: 1, user, message: 'Hello', time: 1, ...envelope }
  const audience = { alias: [...to.map((one) => one.id), 'nobody'] }
  return (await (await post('v3/push', cookie, { audience, envelope: letter })).json()).notified
}

test('a device is told by the push service of its browser alone, and only of the letters of who is logged in', async () => {
  const [anna, bo] = [await newUser('anna'), await newUser('bo')]
  const endpoint = 'https://fcm.googleapis.com/fcm/send/bo'
  const device = await deviceOf(bo, endpoint)
  const { keys } = device
  const asked: [object, number][] = [
    [device, 200],
    [{ ...device, alias: anna.id }, 403],
    [{ ...device, endpoint: 'https://127.0.0.1/fcm.googleapis.com' }, 400],
    [{ ...device, endpoint: 'https://bo:pass@fcm.googleapis.com/' }, 400],
    [{ ...device, endpoint: endpoint + 'o'.repeat(2000) }, 400],
    [{ ...device, keys: { ...keys, p256dh: keys.auth } }, 400],
  ]
  for (const [content, answer] of asked)
    expect((await post('v3/device', bo.cookie, content)).status).toBe(answer)

  // Only friends make it ring.
  expect(await write(anna, [bo])).toBe(0)
  await befriend(bo, anna, 1)
  expect(await write(anna, [bo, bo])).toBe(1)
  await vi.waitFor(() => expect(calls).toEqual([`${endpoint} vapid`]))
  expect(await write(anna, [bo], { user: { id: anna.id, name: 'The boss', groupID: anna.id } })).toBe(0)
  expect(await write(anna, [bo], { message: { type: 2, message: {} } })).toBe(0)

  // Somebody else has it now.
  const cy = await newUser('cy')
  expect((await post('v3/device', cy.cookie, { ...device, alias: cy.id })).status).toBe(200)
  expect(await write(anna, [bo])).toBe(0)
})

test('a device hears nothing more after a new password, or once its browser has given the address up', async () => {
  const [di, ed] = [await newUser('di'), await newUser('ed')]
  await befriend(ed, di, 2)
  const device = await deviceOf(ed, 'https://web.push.apple.com/ed')
  await post('v3/device', ed.cookie, device)
  expect(await write(di, [ed])).toBe(1)
  const changed = await team.ask('web/mycontent/password.rjson', {
    ...{ method: 'PUT', cookie: ed.cookie },
    body: JSON.stringify({ password, newPassword: 'sun and sand' }),
  })
  expect(await write(di, [ed])).toBe(0)

  const cookie = changed.headers.get('set-cookie')?.split(';')[0] ?? ''
  await post('v3/device', cookie, device)
  status = 410
  expect(await write(di, [ed])).toBe(1)
  await vi.waitFor(async () => expect(await write(di, [ed])).toBe(0))
})

const now = (user = 'bo', talk = 'ann', content = '') => ({
  ...{ user, talk, content, address: `https://push.example/${user}`, site: '' },
  ...{ since: Date.now(), due: Date.now() },
})

test('without the internet notices wait, and whoever has read meanwhile isn’t told', async () => {
  vi.useFakeTimers()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const sent: string[] = []
  let isCutOff = true
  let tries = 0
  let boHasRead = 0
  const post = noticePost(
    async ({ user, content }) => {
      tries++
      if (isCutOff) throw new Error('no internet')
      sent.push(`${user}: ${content}`)
      return 201
    },
    (user) => (user === 'bo' ? boHasRead : 0),
  )
  for (let count = 0; count < 50; count++) {
    for (const user of ['bo', 'cy', 'di']) post.take(now(user, 'ann', String(count)))
    await vi.advanceTimersByTimeAsync(1000)
  }
  // Each try holds up what reads and writes files.
  expect(tries).toBe(2)
  expect(warn).toHaveBeenCalledTimes(1)
  boHasRead = Date.now()
  isCutOff = false
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sent.sort()).toEqual(['cy: 49', 'di: 49'])
  post.close()
  vi.useRealTimers()
})
