import { createECDH } from 'node:crypto'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTeam } from './testTeam'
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
const calls: string[] = []
let status = 201
beforeAll(async () => {
  team = await startTeam()
  const send = globalThis.fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, call) => {
    if (!String(address).startsWith('https:')) return send(address, call)
    calls.push(`${address} ${new Headers(call?.headers).get('Authorization')?.split(' ')[0]}`)
    return new Response(null, { status })
  })
})
afterAll(async () => {
  vi.restoreAllMocks()
  await team.stop()
  await team.remove()
})

test('who is away hears of texts that were written to them, by the push service of their browser alone', async () => {
  const [anna, bo] = [await team.newUser('anna'), await team.newUser('bo')]
  const idOf = async (cookie: string) =>
    (await (await team.ask('web/mycontent/account.rjson', { cookie })).json()).name
  const [annaId, boId] = [await idOf(anna), await idOf(bo)]
  const post = (path: string, cookie: string, content: object) =>
    team.ask(path, { method: 'POST', cookie, body: JSON.stringify(content) })

  const { key } = await (await team.ask('v3/device', { cookie: bo })).json()
  const endpoint = 'https://fcm.googleapis.com/fcm/send/bo'
  const device = { alias: boId, endpoint, keys: { p256dh: key, auth: 'BTBZMqHH6r4Tts7J_aSIgg' } }
  const added = [
    device,
    { ...device, alias: annaId },
    { ...device, endpoint: 'https://127.0.0.1/fcm.googleapis.com' },
  ]
  const answers = []
  for (const each of added) answers.push((await post('v3/device', bo, each)).status)
  expect(answers).toEqual([200, 403, 400])

  const user = { id: annaId, name: 'anna', groupID: annaId }
  const push = async (envelope: object) => {
    const body = {
      audience: { alias: [boId, 'nobody'] },
      envelope: { type: 1, user, message: 'Hello', ...envelope },
    }
    return (await (await post('v3/push', anna, body)).json()).notified
  }
  expect(await push({})).toBe(1)
  await vi.waitFor(() => expect(calls).toEqual([`${endpoint} vapid`]))
  expect(await push({ user: { ...user, name: 'The boss' } })).toBe(0)
  expect(await push({ message: { type: 2, message: {} } })).toBe(0)

  // The browser has given the address up.
  status = 410
  expect(await push({})).toBe(1)
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  await vi.waitFor(async () => {
    const before = calls.length
    await push({})
    await new Promise((later) => setTimeout(later, 50))
    expect(calls.length).toBe(before)
  })
})
