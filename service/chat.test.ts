/*
 * Runs the pages' chat lines against a real service and a real broker on the loopback address,
 * with the data of both in one temporary folder. The broker starts first, then the service that
 * uses it, and then replacements for the browser's globals let the page's code run in Node. The
 * tests share the broker, the service, the port and some accounts, and run one after another.
 * Letters left by one test can still turn up in a later one, so several tests compare just the end
 * of what was read. A test that restarts the service gives it the same port, so that lines already
 * open can find it again.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Duplex } from 'node:stream'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { chatLine } from '@/platform/chatLine'
import { MsgConstant } from '../src/conversation/MsgConstant.js'
import { reachBroker, startBroker } from './broker.mjs'
import { chat, type Group } from './chat.mjs'
import { openRecords } from './records.mjs'
import { type WaitingLetters, waitingLetters } from './waitingLetters.mjs'

/**
 * Eight digits are what isUser accepts below. Ids such as 'gone' and '444' fail that check and so
 * stand for closed accounts.
 */
const [ann, bo, cy] = ['11111111', '22222222', '33333333']
let folder: string
let port: number
let broker: Awaited<ReturnType<typeof startBroker>>
let service: Awaited<ReturnType<typeof startService>>
/** What pages hear of their network. */
const device = new EventTarget()
/** The lines of all pages, the latest last. */
const lines: WebSocket[] = []

/** The gateway alone: whose page calls stands in the address. Each account has room for 3 MB of letters that wait. */
async function startService(wanted = 0) {
  // Both records lie in the shared folder, so a service started after a kill opens what the former
  // one had stored.
  const groups = await openRecords<Group>(join(folder, 'groups'))
  const waiting = await openRecords<WaitingLetters>(join(folder, 'letters'))
  const gateway = chat({
    // The address ends in "/?11111111", and cutting off its first two characters leaves the id
    // "11111111".
    caller: (request) => ({ id: request.url?.slice(2) ?? '', nickname: '' }),
    isUser: (id) => /^\d{8}$/.test(id),
    groups,
    // The variable is read when the service asks, so a test that replaces the broker must assign
    // it before it starts the service anew.
    startChat: async () => broker,
    letters: waitingLetters(waiting, 3_000_000),
  })
  const { manage, isConnected, readUntil } = gateway
  // The sockets are collected because closing an HTTP server does not end connections that were
  // upgraded to WebSocket.
  const sockets = new Set<Duplex>()
  const server: Server = createServer()
    .on('connection', (socket) => sockets.add(socket))
    .on('upgrade', gateway.upgrade)
  // Port 0 lets the system pick a free port; a restart passes the former port instead.
  await new Promise<void>((listening) => server.listen(wanted, '127.0.0.1', listening))
  return {
    ...{ manage, isConnected, readUntil, groups },
    port: (server.address() as AddressInfo).port,
    // Closing comes first so that no new connection gets in, but it completes only when the open
    // ones have ended. They are therefore destroyed before the wait, which would otherwise hang.
    // The records are closed last, when no connection is left.
    async kill() {
      const closed = new Promise((resolve) => server.close(resolve))
      for (const socket of sockets) socket.destroy()
      await closed
      await Promise.all([groups.close(), waiting.close()])
    },
  }
}

/** A broker takes long to start where much else goes on. */
vi.setConfig({ testTimeout: 180_000, hookTimeout: 180_000 })

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvi-chat-'))
  broker = await startBroker(join(folder, 'broker'))
  service = await startService()
  port = service.port
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      /**
       * Outside a browser the origin has to be given by hand. The port is read for each new
       * socket. The empty error handler is needed because an error event without a listener would
       * be thrown, for instance when a test kills the service.
       */
      constructor(address: string) {
        super(address, { origin: `http://127.0.0.1:${port}` })
        this.on('error', () => {})
        lines.push(this)
      }
    },
  )
  // Called as bare functions, these methods would lose the EventTarget they belong to, hence the
  // binding.
  vi.stubGlobal('addEventListener', device.addEventListener.bind(device))
  vi.stubGlobal('removeEventListener', device.removeEventListener.bind(device))
  vi.stubGlobal('navigator', { onLine: true })
  vi.stubGlobal('document', device)
})
// The folder goes last, since the service and the broker keep their data in it while they run.
afterAll(async () => {
  await service.kill()
  await broker.stop()
  await rm(folder, { recursive: true, force: true })
})

/**
 * The device is named like the user unless a test needs several. The limit of a minute leaves time
 * for restarts; tests that expect silence pass a shorter one.
 */
const lineOf = (user: string, device = user, timeLimit = 60_000) =>
  chatLine(`ws://127.0.0.1:${port}/?${user}`, user, device, timeLimit)
const letter = (user: string, message: string) =>
  JSON.stringify({ type: 1, user: { id: user, groupID: user }, message })

test('letters arrive once and in order while the page reloads and the service and the broker are killed', async () => {
  /** What a device keeps, written at once. */
  let kept = { handled: [] as string[], history: [] as string[] }
  // Acts as a page reload: a new line for the same device, while what was kept outlives the old
  // one.
  const open = () => {
    const line = lineOf(bo)
    line.receive(({ id, message, done }) => {
      // A letter whose done was not called before the page closed can come again, so its id is
      // checked first. Ids and history change in one assignment, so neither can be ahead of the
      // other.
      if (!kept.handled.includes(id))
        kept = {
          handled: [...kept.handled, id].slice(-1000),
          history: [...kept.history, JSON.parse(message).message],
        }
      // The delay leaves a gap between keeping a letter and confirming it, into which a reload can
      // fall. Repeated letters are confirmed too.
      setTimeout(done, 1)
    })
    return line
  }
  // Waits for just one letter beyond those counted at the start of the batch, so that the next
  // disturbance hits while others are still on their way.
  const reading = () => vi.waitFor(() => expect(kept.history.length).toBeGreaterThan(before), 150_000)
  let before = 0
  const sender = lineOf(ann)
  let reader = open()
  const told: Promise<boolean>[] = []
  // The sends are not awaited, only collected. Each text is the count of letters before it, so the
  // first is "0" and the text equals the place in told.
  const write = async (count: number) => {
    before = kept.history.length
    for (let i = 0; i < count; i++) told.push(sender.send(letter(ann, String(told.length)), bo))
    await reading()
  }

  await write(300)
  reader.close()
  reader = open()
  // The loop has handed over its 300 letters by the time the call returns, so the line is renewed
  // while they are under way.
  const writing = write(300)
  expect(await sender.renew()).toBe(true)
  await writing
  await service.kill()
  service = await startService(port)
  await write(300)
  // SIGKILL gives the broker no chance to shut down in order. The test does not start it again
  // itself, yet the next batch has to arrive.
  process.kill(Number(await readFile(join(folder, 'broker/data/quorvi@localhost.pid'), 'utf8')), 'SIGKILL')
  await write(300)

  expect(new Set(await Promise.all(told))).toEqual(new Set([true]))
  // Four batches of 300 make 1200. Accepting more lets a duplicate show up in the comparison below
  // instead of as a timeout.
  await vi.waitFor(() => expect(kept.history.length).toBeGreaterThanOrEqual(1200), 150_000)
  expect(kept.history).toEqual(told.map((_, place) => String(place)))
  sender.close()
  reader.close()
})

test('a line that has died is left once nobody answers, and sooner when the network is back', async () => {
  const line = lineOf(ann, 'phone', 3000)
  await line.connected
  // The newest socket stays open but swallows what is sent, as a dead connection does. It has to
  // be called once the line is connected, or it would hit a different socket.
  const die = () => vi.spyOn(lines.at(-1)!, 'send').mockReturnValue()
  const say = () => line.send(letter(ann, 'hi'), bo)
  die()
  // The first letter gets no answer within the 3 seconds. The line then gives up that socket, so
  // the second one goes through.
  expect(await say()).toBe(false)
  expect(await say()).toBe(true)
  die()
  // Not awaited, so that the event comes while the letter hangs. True means that the letter got
  // through on another connection before its limit ran out.
  const late = say()
  device.dispatchEvent(new Event('online'))
  expect(await late).toBe(true)
  line.close()
})

test('who has left or was removed reads and writes no more, and nobody comes in uninvited', async () => {
  const group = `Group_1700000000000_${ann}`
  const cowork = `Group_Cowork_1700000000000_${ann}`
  const ofGroup = `Group_Cowork_1700000000001_${ann}`
  // The arrow keeps map from passing the index as the device.
  const [anns, bos, cys] = [ann, bo, cy].map((user) => lineOf(user))
  const read: string[] = []
  await bos!.receive(({ message, done }) => {
    read.push(JSON.parse(message).message)
    done()
  })
  // A letter to a group carries the group's id, one to a friend the writer's own.
  const write = (user: string, to: string, type: number, message: unknown) =>
    JSON.stringify({ type, user: { id: user, groupID: to.startsWith('Group') ? to : user }, message })
  // The defaults let say(bos, bo) mean that Bo says "hi" in the group.
  const say = (line = anns, user = ann, to = group, type = 2, message: unknown = 'hi') =>
    line!.send(write(user, to, type, message), to)
  const members = (...ids: string[]) => ({ members: ids.map((id) => ({ id })) })
  const invite = { type: 21, coworkId: cowork }
  const join = { type: 1 }

  // Each row holds a name, an action and the expected answer, and builds on the membership the
  // rows before it left. Being on Ann's list does not bring back someone removed: her declare with
  // Bo succeeds, yet "secret" must not reach him until type 912 takes him in. Type 913 naming Bo
  // serves both when Ann removes him and when he leaves. Leaving the group or ending the
  // friendship also shuts Bo out of the cowork he was invited to through it.
  const steps: [string, () => Promise<boolean>, boolean][] = [
    ['Ann makes a group with Bo', () => anns!.declare([ann, bo], group), true],
    [
      'Ann’s list names somebody whose account is closed',
      () => anns!.declare([ann, bo, 'gone'], group),
      true,
    ],
    ['Bo says something', () => say(bos, bo), true],
    ['Cy comes by herself', () => cys!.declare([cy], group), false],
    ['Cy says something', () => say(cys, cy), false],
    ['Bo removes Ann', () => bos!.exit(ann, group), false],
    ['Ann removes Bo', () => say(anns, ann, group, 913, members(bo)), true],
    ['Bo says something then', () => say(bos, bo), false],
    ['Bo comes back by himself', () => bos!.declare([bo], group), false],
    ['Ann still has Bo on her list', () => anns!.declare([ann, bo], group), true],
    ['Ann says something', () => say(anns, ann, group, 2, 'secret'), true],
    ['Ann takes Bo back', () => say(anns, ann, group, 912, { newMembers: [{ id: bo }] }), true],
    ['Ann begins a cowork', () => anns!.declare([ann], cowork), true],
    ['Cy joins', () => say(cys, cy, cowork, 3, join), false],
    ['Ann invites Bo', () => say(anns, ann, bo, 1, invite), true],
    ['Bo tells that he joins', () => say(bos, bo, cowork, 3, join), true],
    ['Bo joins', () => bos!.declare([bo], cowork), true],
    ['Ann goes', () => anns!.exit(ann, cowork), true],
    ['Ann says something there', () => say(anns, ann, cowork, 3, { type: 11 }), false],
    ['Bo goes on', () => say(bos, bo, cowork, 3, { type: 11 }), true],
    ['Bo ends the friendship', () => say(bos, bo, ann, 902, ''), true],
    ['Bo goes on then', () => say(bos, bo, cowork, 3, { type: 11 }), false],
    ['Ann begins a cowork of the group', () => anns!.declare([ann], ofGroup), true],
    ['Ann invites the group', () => say(anns, ann, group, 2, { ...invite, coworkId: ofGroup }), true],
    ['Bo joins that', () => bos!.declare([bo], ofGroup), true],
    ['Bo leaves the group', () => say(bos, bo, group, 913, members(bo)), true],
    ['Bo says where he is', () => say(bos, bo, ofGroup, 3, { type: 11 }), false],
    ['Bo joins once more', () => bos!.declare([bo], ofGroup), false],
    ['Ann says where she is', () => say(anns, ann, ofGroup, 3, { type: 11 }), true],
    ['Bo is in the group again', () => say(anns, ann, group, 912, { newMembers: [{ id: bo }] }), true],
    ['Ann ends the group', () => say(anns, ann, group, 914, ''), true],
    ['Bo writes to it', () => say(bos, bo), false],
    ['Bo still has it on his list, and leaves', () => say(bos, bo, group, 913, members(bo)), true],
  ]
  const answers: [string, boolean][] = []
  // The steps run strictly in turn. Their answers are compared together, so a failure shows the
  // whole course by name.
  for (const [what, step] of steps) answers.push([what, await step()])
  expect(answers).toEqual(steps.map(([what, , is]) => [what, is]))
  // Waits for the letter that ends the group. Without this, the check for "secret" could pass
  // merely because Bo's letters had not arrived yet.
  await vi.waitFor(() => expect(read.at(-1)).toBe(''))
  expect(read).not.toContain('secret')
  for (const line of [anns, bos, cys]) line!.close()
})

test('an account that was closed answers as a former friend, and friendship with it can be ended', async () => {
  const closed = '444'
  const line = lineOf(ann)
  const read: unknown[] = []
  await line.receive(({ message, done }) => {
    const { type, user } = JSON.parse(message)
    read.push([type, user.id])
    done()
  })
  const write = (type: number) => line.send(JSON.stringify({ type, user: { id: ann, groupID: ann } }), closed)
  // The elements are evaluated from left to right, so the letter goes out before 902 ends the
  // friendship, and 901 is refused after that.
  expect([await write(1), await write(902), await write(901)]).toEqual([true, true, false])
  await vi.waitFor(() =>
    expect(read.slice(-2)).toEqual([
      [902, closed],
      [920, closed],
    ]),
  )
  line.close()
})

test('who couldn’t be added or removed because the disk is full reads no more and no less than before', async () => {
  const group = `Group_1700000000009_${ann}`
  const read: string[] = []
  // Bo and Cy both listen, but only the name of whoever gets "secret" is noted.
  const others = [bo, cy].map((user) => {
    const line = lineOf(user)
    line.receive(({ message, done }) => {
      if (JSON.parse(message).message === 'secret') read.push(user)
      done()
    })
    return line
  })
  const line = lineOf(ann, ann, 1000)
  expect(await line.declare([ann, bo], group)).toBe(true)
  // The gateway uses this same object, so its attempts to store a group now fail as on a full
  // disk.
  const full = vi.spyOn(service.groups, 'put').mockRejectedValue(new Error('ENOSPC'))
  expect(await line.declare([cy], group)).toBe(false)
  expect(await line.exit(bo, group)).toBe(false)
  full.mockRestore()
  const text = JSON.stringify({ type: 2, user: { id: ann, groupID: group }, message: 'secret' })
  await expect.poll(() => line.send(text, group)).toBe(true)
  // Bo alone reads it: the failed exit did not remove him, and the failed declare did not add Cy.
  await vi.waitFor(() => expect(read).toEqual([bo]))
  for (const each of [line, ...others]) each.close()
})

test('a letter from a clock that lies years ahead comes with the time of the service, unless it counts by its own', async () => {
  const di = '44444444'
  const line = lineOf(di)
  const now = Date.now()
  const year = 365 * 86_400_000
  const read: number[] = []
  await line.receive(({ message, done }) => {
    // A time within a year of now is replaced by now, since the service's clock can't be matched
    // to the millisecond. The first letter, sent four years ahead, is restamped and so becomes
    // now; the other two keep their times.
    read.push(Math.abs(JSON.parse(message).time - now) < year ? now : JSON.parse(message).time)
    done()
  })
  const user = { id: di, groupID: di }
  for (const [type, time] of [
    [1, now + 4 * year],
    [1, now - 4 * year],
    [999, now + 4 * year],
  ])
    expect(await line.send(JSON.stringify({ type, user, time, message: '' }), di)).toBe(true)
  await vi.waitFor(() => expect(read).toEqual([now, now - 4 * year, now + 4 * year]))
  line.close()
})

test('whoever breaks off or writes too much ends only their own line', async () => {
  // Sends a complete handshake and resets the connection as soon as it is written, so the service
  // may find nobody to answer.
  const breakOff = (origin: string) =>
    new Promise<void>((gone) => {
      const head = `GET /?${cy} HTTP/1.1\r\nHost: 127.0.0.1:${port}\r\nOrigin: ${origin}\r\nConnection: Upgrade\r\n`
      const key =
        'Upgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n'
      const socket = connect(port, '127.0.0.1', () =>
        socket.write(head + key, () => socket.resetAndDestroy()),
      )
      socket.on('close', () => gone())
    })
  // Even rounds use the service's own origin and odd ones a foreign one, 20 of each, so both
  // accepted and refused handshakes are broken off.
  for (let i = 0; i < 40; i++) await breakOff(i % 2 ? 'http://elsewhere' : `http://127.0.0.1:${port}`)
  const code = await new Promise((resolve) => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/?${cy}`, { origin: `http://127.0.0.1:${port}` })
    socket.on('open', () => socket.send('x'.repeat(5_000_000))).on('error', () => {})
    socket.on('close', resolve)
  })
  // 1009 is the WebSocket close code for a message that is too big.
  expect(code).toBe(1009)
  const line = lineOf(ann)
  // The first text is not JSON and is refused, but the same line still delivers the proper letter
  // after it.
  const sent = ['still here', letter(ann, 'still here')].map((text) => line.send(text, cy))
  expect(await Promise.all(sent)).toEqual([false, true])
  line.close()
})

test('whoever is refused can’t keep the line open', async () => {
  // With allowHalfOpen this side stays open even when the service ends its own, and resume
  // discards what arrives so that the end is noticed.
  const refused = connect({ port, host: '127.0.0.1', allowHalfOpen: true }).resume()
  // An orderly end does not count. Writing fails only once the service has dropped the socket
  // altogether; otherwise the test runs into its time limit.
  const gone = new Promise((resolve) => refused.on('error', resolve))
  const head = `GET /?${cy} HTTP/1.1\r\nHost: 127.0.0.1:${port}\r\nOrigin: http://elsewhere\r\n`
  refused.write(`${head}Connection: Upgrade\r\nUpgrade: websocket\r\n\r\n`)
  const talking = setInterval(() => refused.write('still here'), 20)
  await gone
  clearInterval(talking)
})

test('letters for somebody who is away take up room of who writes them, until they are read', async () => {
  const [cato, eve] = ['55555555', '66666666']
  const writer = lineOf(cato)
  const write = (to: string, length: number) => writer.send(letter(cato, 'x'.repeat(length)), to)
  const many = async () => {
    const answers = []
    for (let i = 0; i < 5; i++) answers.push(await write(eve, 900_000))
    return answers
  }
  // Three letters of 900,000 make 2.7 million and fit into the 3 million; a fourth would make 3.6
  // million. Nothing is freed, as Eve is not reading.
  expect(await many()).toEqual([true, true, true, false, false])
  await service.kill()
  service = await startService(port)
  expect(await many()).toEqual([true, false, false, false, false])
  expect(await write(bo, 100)).toBe(true)

  const reader = lineOf(eve)
  let read = 0
  await reader.receive(({ done }) => {
    read++
    done()
  })
  // Three letters from before the restart and one from after it.
  await vi.waitFor(() => expect(read).toBe(4))
  // Room is given back some time after done, so the attempt is repeated until it succeeds.
  await expect.poll(() => write(eve, 900_000)).toBe(true)
  // With the letter just sent, two more come to 2.7 million and fit even if Eve has read none of
  // them. The answers after that depend on how fast she reads, so they are left out.
  expect((await many()).slice(0, 2)).toEqual([true, true])
  for (const line of [writer, reader]) line.close()
})

test('where people are on a map hears whoever is there, and nothing of it waits for the others', async () => {
  const away = '77777777'
  const cowork = `Group_Cowork_1700000000005_${ann}`
  const [anns, cys] = [lineOf(ann), lineOf(cy)]
  const read: number[] = []
  await cys.receive(({ message, done }) => {
    read.push(JSON.parse(message).message.type)
    done()
  })
  expect(await anns.declare([ann, away, cy], cowork)).toBe(true)
  const tell = (type: number) =>
    anns.send(JSON.stringify({ type: 3, user: { id: ann, groupID: cowork }, message: { type } }), cowork)
  for (const type of [MsgConstant.MSG_COWORK_GPS, MsgConstant.MSG_COWORK_ADD])
    expect(await tell(type)).toBe(true)
  // Cy may first get letters that earlier tests left waiting, so just the last two count.
  await vi.waitFor(() =>
    expect(read.slice(-2)).toEqual([MsgConstant.MSG_COWORK_GPS, MsgConstant.MSG_COWORK_ADD]),
  )
  const beside = await reachBroker(broker.address)
  const queue = await (await beside.createChannel()).checkQueue(`Message_${away}`)
  // Two letters went out, but only one waits for the absent account: the position was not kept for
  // it.
  expect(queue.messageCount).toBe(1)
  await beside.close()
  for (const line of [anns, cys]) line.close()
})

test('queues that the broker has lost are made again', async () => {
  const line = lineOf(ann)
  const group = `Group_1700000000001_${ann}`
  expect(await line.declare([ann, bo], group)).toBe(true)
  const broken = await reachBroker(broker.address)
  // The queue vanishes behind the back of the running service, which has already used it for the
  // first group.
  await (await broken.createChannel()).deleteQueue(`Message_${bo}`)
  await broken.close()
  expect(await line.declare([ann, bo], `Group_1700000000002_${ann}`)).toBe(true)
  line.close()
})

test('groups go on with a broker that knows nothing of them', async () => {
  const [anns, bos] = [lineOf(ann), lineOf(bo)]
  const group = `Group_1700000000003_${ann}`
  expect(await anns.declare([ann, bo], group)).toBe(true)
  await service.kill()
  await broker.stop()
  // The new broker starts with nothing, while the service's own records of the groups lie beside
  // this folder and survive.
  await rm(join(folder, 'broker'), { recursive: true })
  broker = await startBroker(join(folder, 'broker'))
  service = await startService(port)
  const read = new Promise((arrived) => bos.receive(({ message }) => arrived(JSON.parse(message).message)))
  const text = JSON.stringify({ type: 2, user: { id: ann, groupID: group }, message: 'still here' })
  // Ann does not declare the group again, so its members must come from those records.
  expect(await anns.send(text, group)).toBe(true)
  expect(await read).toBe('still here')
  for (const line of [anns, bos]) line.close()
})

test('one device of an account receives: it takes over from itself, another one only after closing it', async () => {
  const ask = (asker: string) => service.manage('GET', `/api/queues/%2F/Message_${cy}`, asker)
  const seenBy = async (asker: string) => {
    const { consumers, consumer_details } = (await ask(asker)) as Record<string, never>
    // Gives the number of consumers followed by the device names the asker may see: Cy gets [1,
    // 'tablet'], Ann just [1].
    return [consumers, ...(consumer_details as { consumer_tag: string }[]).map((each) => each.consumer_tag)]
  }
  const receive = (device: string) => {
    const line = lineOf(cy, device)
    return { line, is: line.receive(() => {}) }
  }
  const tablet = receive('tablet')
  expect(await tablet.is).toBe(true)
  const reloaded = receive('tablet')
  expect(await reloaded.is).toBe(true)
  // Closing the old line does not free the account, because the reloaded page of the same tablet
  // has taken over. The phone is therefore still refused.
  tablet.line.close()
  expect(await receive('phone').is).toBe(false)
  expect([await seenBy(cy), await seenBy(ann)]).toEqual([[1, 'tablet'], [1]])
  // Ann's request leaves Cy's connection standing, as the next refusal shows; the same request
  // from Cy ends it and lets the phone in.
  await service.manage('DELETE', `/api/connections/${cy}`, ann)
  expect(await receive('phone').is).toBe(false)
  await service.manage('DELETE', `/api/connections/${cy}`, cy)
  expect(await receive('phone').is).toBe(true)
  expect(await seenBy(cy)).toEqual([1, 'phone'])
})

test('a page that sleeps is connected, and has taken in nothing', async () => {
  const di = '44444444'
  const [sender, reader] = [lineOf(ann), lineOf(di)]
  let wakeUp: (() => void) | undefined
  // Holding back done imitates a sleeping page: the letter has arrived but is not confirmed, so
  // readUntil stays at 0.
  await reader.receive(({ done }) => {
    wakeUp = done
  })
  await sender.send(letter(ann, 'Hello'), di)
  await vi.waitFor(() => expect(wakeUp).toBeDefined())
  expect([service.isConnected(di), service.readUntil(di)]).toEqual([true, 0])
  wakeUp?.()
  await vi.waitFor(() => expect(service.readUntil(di)).toBeGreaterThan(0))
  reader.close()
  await vi.waitFor(() => expect(service.isConnected(di)).toBe(false))
  // What was read is still known after the line has closed.
  expect(service.readUntil(di)).toBeGreaterThan(0)
  sender.close()
})
