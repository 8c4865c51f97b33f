import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Duplex } from 'node:stream'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { chatLine } from '@/platform/chatLine'
import { type HandledLetters, isHandled, withHandled } from '@/platform/handledLetters'
import { startBroker } from './broker.mjs'
import { chat, type Group } from './chat.mjs'
import { openRecords } from './records.mjs'

const [ann, bo] = ['11111111', '22222222']
let folder: string
let port: number
let broker: Awaited<ReturnType<typeof startBroker>>
let service: Awaited<ReturnType<typeof startService>>

/** The gateway alone: whose page calls stands in the address. */
async function startService(wanted = 0) {
  const groups = await openRecords<Group>(join(folder, 'groups'))
  const gateway = chat({
    caller: (request) => ({ id: request.url?.slice(2) ?? '' }),
    isUser: (id) => /^\d{8}$/.test(id),
    groups,
    startChat: async () => broker,
  })
  const sockets = new Set<Duplex>()
  const server: Server = createServer()
    .on('connection', (socket) => sockets.add(socket))
    .on('upgrade', gateway.upgrade)
  await new Promise<void>((listening) => server.listen(wanted, '127.0.0.1', listening))
  return {
    port: (server.address() as AddressInfo).port,
    async kill() {
      const closed = new Promise((resolve) => server.close(resolve))
      for (const socket of sockets) socket.destroy()
      await closed
      await groups.close()
    },
  }
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvi-chat-'))
  broker = await startBroker(join(folder, 'broker'))
  service = await startService()
  port = service.port
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      constructor(address: string) {
        super(address, { origin: `http://127.0.0.1:${port}` })
        this.on('error', () => {})
      }
    },
  )
})
afterAll(async () => {
  await service.kill()
  await broker.stop()
  await rm(folder, { recursive: true, force: true })
})

const lineOf = (user: string, device = user) =>
  chatLine(`ws://127.0.0.1:${port}/?${user}`, user, device, 60_000)
const letter = (user: string, message: string) =>
  JSON.stringify({ type: 1, user: { id: user, groupID: user }, message })

test('letters arrive once and in order while the page reloads and the service and the broker are killed', async () => {
  /** What a device keeps, written at once. */
  let kept = { handled: {} as HandledLetters, history: [] as string[] }
  const open = () => {
    const line = lineOf(bo)
    line.receive(({ id, message, done }) => {
      if (!isHandled(kept.handled, id))
        kept = {
          handled: withHandled(kept.handled, id),
          history: [...kept.history, JSON.parse(message).message],
        }
      setTimeout(done, 1)
    })
    return line
  }
  const reading = () => vi.waitFor(() => expect(kept.history.length).toBeGreaterThan(before), 50_000)
  let before = 0
  const sender = lineOf(ann)
  let reader = open()
  const told: Promise<boolean>[] = []
  const write = async (count: number) => {
    before = kept.history.length
    for (let i = 0; i < count; i++) told.push(sender.send(letter(ann, String(told.length)), bo))
    await reading()
  }

  await write(300)
  reader.close()
  reader = open()
  await write(300)
  await service.kill()
  service = await startService(port)
  await write(300)
  process.kill(Number(await readFile(join(folder, 'broker/data/quorvi@localhost.pid'), 'utf8')), 'SIGKILL')
  await write(300)

  expect(new Set(await Promise.all(told))).toEqual(new Set([true]))
  await vi.waitFor(() => expect(kept.history.length).toBeGreaterThanOrEqual(1200), 50_000)
  expect(kept.history).toEqual(told.map((_, place) => String(place)))
  sender.close()
  reader.close()
})
