/*
 * Calls PushNotifications and MessageQueueAdmin against a stubbed browser and a mocked http.send,
 * and compares the requests made and the subscriptions ended. The stubs and the alias that
 * PushNotifications remembers live on from test to test, so order counts: the account registered
 * by the 'init' row is what the following row and test start from.
 */
import { expect, test, vi } from 'vitest'
import { http } from '@/platform/http'
import { MessageQueueAdmin } from '@/utils/MessageQueueAdmin'
import { PushNotifications } from './PushNotifications'

const address = { endpoint: 'https://fcm.googleapis.com/x', unsubscribe: vi.fn(async () => true) }
const shown = { close: vi.fn() }
const pushManager = {
  subscribe: async () => ({ toJSON: () => ({ endpoint: address.endpoint }) }),
  getSubscription: async () => address,
}
const getRegistration = async () => ({ pushManager, getNotifications: async () => [shown] })
vi.stubGlobal('navigator', { serviceWorker: { getRegistration } })
vi.stubGlobal('Notification', { permission: 'granted' })

const text = { type: 1, user: { id: '1', name: 'Ann', groupID: '1' }, message: 'Hello' }
const picture = { ...text, message: { type: 2, message: {} } }
/**
 * One body answers all the requests of the table: registration reads the key, isConnectService the
 * zero consumers, getConnection the connection name.
 */
const queue = {
  key: 'server',
  consumers: 0,
  consumer_details: [{ consumer_tag: 'tablet', channel_details: { connection_name: '7' } }],
}

// A row holds a name, a call, its answer, and a pair of path and body for each expected request.
// The second setAlias expects none, because 'init' has asked for the same account within the hour.
test.each<[string, () => unknown, unknown, ...unknown[]]>([
  [
    'push',
    () => PushNotifications.push(JSON.stringify(text), ['2']),
    queue,
    ['v3/push', { audience: { alias: ['2'] }, envelope: text }],
  ],
  ['push of a picture', () => PushNotifications.push(JSON.stringify(picture), ['2']), undefined],
  [
    'init',
    () => PushNotifications.init('7'),
    undefined,
    ['v3/device', undefined],
    ['v3/device', { endpoint: address.endpoint, alias: '7' }],
  ],
  ['setAlias once more', () => PushNotifications.setAlias('7'), undefined],
  [
    'isConnectService',
    () => MessageQueueAdmin.isConnectService('7'),
    false,
    ['broker/api/queues/%2F/Message_7?columns=consumers', undefined],
  ],
  [
    'getConnection',
    () => MessageQueueAdmin.getConnection('7'),
    '7',
    ['broker/api/queues/%2F/Message_7?columns=consumer_details', undefined],
  ],
])('%s asks the service for what it needs', async (_, call, answer, ...asked) => {
  // Made anew for each request, as the body of a Response can be read only once.
  const send = vi.spyOn(http, 'send').mockImplementation(async () => Response.json(queue) as never)
  send.mockClear()
  expect(await call()).toEqual(answer)
  expect(send.mock.calls.map(([to, request]) => [to.replace('/online/', ''), request?.json])).toEqual(asked)
})

test('a device without an account hears of nobody’s letters, and shows none', async () => {
  // The 'init' row has already closed this notice once.
  shown.close.mockClear()
  await PushNotifications.init()
  expect(address.unsubscribe).toHaveBeenCalledTimes(1)
  expect(shown.close).toHaveBeenCalledTimes(1)
})

test('whoever logs out while the service is still asked hears of nothing', async () => {
  address.unsubscribe.mockClear()
  const asked: string[] = []
  vi.spyOn(http, 'send').mockImplementation(async (_, request) => {
    asked.push((request?.json as { alias: string } | undefined)?.alias ?? 'key')
    // The second request registers the address. Logging out at that moment unsubscribes at once,
    // and setAlias does so again when it finds that its alias is no longer the current one, which
    // makes two.
    if (asked.length === 2) void PushNotifications.deleteAlias()
    return Response.json({ key: '' }) as never
  })
  await PushNotifications.setAlias('7')
  expect(address.unsubscribe).toHaveBeenCalledTimes(2)
  // Where the next one comes without a network, the address of the one before is gone all the same.
  await PushNotifications.setAlias('7')
  vi.spyOn(http, 'send').mockRejectedValue(new Error('no network'))
  // Account 8 takes the place of 7, so the address is dropped before the request for the key
  // fails.
  await expect(PushNotifications.setAlias('8')).rejects.toThrow('no network')
  expect(address.unsubscribe).toHaveBeenCalledTimes(3)
  expect(asked).toEqual(['key', '7', 'key', '7'])
})
