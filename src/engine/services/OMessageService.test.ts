/*
 * Runs the message service against a team server that is started once for both tests, with the
 * device's files held in memory. The first test sends a picture through the relay and fetches it
 * again, adding a session cookie to each request. The second needs no gateway: it puts a class of
 * its own in place of `WebSocket` and reads from the sockets made how many lines were begun and
 * which are still open.
 */
import { utimes } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { appState } from '@/platform/appState'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { network } from '@/platform/network'
import type { Channel } from '@/platform/worker/channel'
import { pageInNode } from '../../../journeys/fixtures/pageInNode'
import { startTeam } from '../../../service/testTeam'
import { EventConst } from '../codes/EventConst'
import { createEvents } from '../session/events'
import { createOMessageService } from './OMessageService'

let team: Awaited<ReturnType<typeof startTeam>>

beforeAll(async () => {
  team = await startTeam()
  pageInNode(team.address)
  const device = new DeviceFiles(memoryStore())
  attachFiles({ service: () => device } as unknown as Channel)
})
afterAll(async () => {
  vi.unstubAllGlobals()
  await team.stop()
  await team.remove()
})

test('a picture goes through the relay, with a last step of 100, and stays there for 30 days', async () => {
  const cookie = await team.newUser('Ann')
  // Taken before the stub goes in, or the stub would call itself. Node's `fetch` keeps no cookies,
  // so the session has to be added to each call by hand.
  const send = fetch
  vi.stubGlobal('fetch', (address: URL, call: RequestInit) => {
    const headers = new Headers(call.headers)
    headers.set('cookie', cookie)
    return send(address, { ...call, headers })
  })
  const events = createEvents()
  const steps: object[] = []
  for (const event of [EventConst.MESSAGE_SERVICE_SEND_FILE, EventConst.MESSAGE_SERVICE_RECEIVE_FILE])
    events.on(event, (step) => steps.push(step))
  const service = createOMessageService({ events })
  const picture = new Uint8Array(100_000).map((_, place) => place % 251)
  await files.write('/Quorvi/bridge.png', picture)

  const { queueName } = await service.sendFileWithThirdServer(
    '/online/relay',
    '/Quorvi/bridge.png',
    '1',
    '2',
    7,
  )
  // Steps on the way are capped at 99, so 100 can only come from `end`, once the relay has
  // answered with its `queueName`.
  expect(steps.at(-1)).toEqual({ talkId: '2', msgId: 7, percentage: 100 })
  const receive = (name: string) =>
    service.receiveFileWithThirdServer('/online/relay', '1', queueName, 100_000, '/Quorvi', name, '1', 3)
  expect(await receive('got.png')).toBe(true)
  expect(steps.at(-1)).toEqual({ talkId: '1', msgId: 3, percentage: 100 })
  expect(await files.read('/Quorvi/got.png')).toEqual(picture)
  // Broker and name are passed over here, and the receiver is given a size of 0, so its `step`
  // tells nothing and only the final 100 is heard.
  const other = await service.sendFileWithMQ('', '/Quorvi/bridge.png', 'bridge.png', '2', 8)
  expect(await service.receiveFileWithMQ('other.png', other.queueName, '/Quorvi', '1', 4)).toBe(true)

  // `utimes` takes seconds, hence the division; 31 days are one more than the relay keeps a file.
  const monthAgo = Date.now() / 1000 - 31 * 24 * 3600
  await utimes(join(team.folder, 'relay', queueName), monthAgo, monthAgo)
  expect(await receive('late.png')).toBe(false)
  expect(await files.exists('/Quorvi/late.png')).toBe(false)
})

test('who speaks along over the line of the chat neither begins it anew nor ends it', async () => {
  const sockets: { close(): void; isOpen: boolean }[] = []
  let isReachable = true
  class Line {
    isOpen = true
    onmessage?: (event: { data: string }) => void
    onclose?: () => void
    constructor() {
      sockets.push(this)
      // The timer lets whoever made the socket set its handlers first. `isReachable` is read when
      // it fires, not when the socket is made.
      setTimeout(() => (isReachable ? this.onmessage?.({ data: '{"ready":"1"}' }) : this.onclose?.()))
    }
    close() {
      this.isOpen = false
    }
  }
  for (const state of [network, appState]) vi.spyOn(state, 'onChange').mockReturnValue(() => {})
  vi.stubGlobal('WebSocket', Line)
  vi.stubGlobal('localStorage', { getItem: () => 'phone' })
  const service = createOMessageService({ events: createEvents() })
  const connect = () => service.connectService('/online/chat', '', '', '', '', '1')
  const join = (guest: string) => service.joinService(guest, '/online/chat', '1')
  const open = () => sockets.map(({ isOpen }) => isOpen)

  // `connectService` sets `line` before its first await, so the guest already finds it and no
  // second socket is made.
  expect(await Promise.all([connect(), join('a')])).toEqual([true, true])
  expect(await service.joinService('a', '/elsewhere', '1')).toBe(false)
  await service.leaveService('a')
  expect(open()).toEqual([true])
  await service.disconnectionService()
  expect(open()).toEqual([false])

  for (const guest of ['a', 'b']) expect(await join(guest)).toBe(true)
  await service.leaveService('a')
  expect(open()).toEqual([false, true])
  await service.leaveService('b')
  expect(open()).toEqual([false, false])

  // Whoever never got through holds no line for others.
  isReachable = false
  expect(await join('a')).toBe(false)
  isReachable = true
  expect(await join('b')).toBe(true)
  await service.leaveService('b')
  // Four sockets in all: the chat's, the one that a and b shared, the one that never got through,
  // and b's last.
  expect(open()).toEqual([false, false, false, false])
})
