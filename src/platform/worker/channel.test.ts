/*
 * Both ends of the channel run in one thread here, joined by the two ports of a MessageChannel.
 * The first test sends values, progress, failures, cancellation and a moved buffer through one
 * served object; the second checks that calls are rejected once the channel is ended, or when an
 * error comes before any message.
 */
import { expect, test } from 'vitest'
import { connect, type Endpoint, Moved, serve } from './channel'

function pair(): [Endpoint, Endpoint] {
  const { port1, port2 } = new MessageChannel()
  // A port holds its messages back until it is started, and addEventListener alone doesn't start
  // it.
  port1.start()
  port2.start()
  return [port1 as unknown as Endpoint, port2 as unknown as Endpoint]
}

const counter = {
  add: (a: number, b: number) => a + b,
  steps: async (count: number, onStep: (step: number) => void) => {
    for (let step = 1; step <= count; step++) onStep(step)
    return 'done'
  },
  refuse: () => {
    throw Object.assign(new TypeError('no room'), { code: 'full' })
  },
  untilStopped: (signal: AbortSignal) =>
    signal.aborted
      ? 'not begun'
      : new Promise((resolve) => signal.addEventListener('abort', () => resolve('stopped'))),
  bytes: () => {
    const block = new Uint8Array([1, 2, 3])
    // The cast gives the caller's type the bytes themselves, because serve unwraps Moved and posts
    // only its value.
    return new Moved(block, [block.buffer]) as unknown as Uint8Array
  },
}

test('calls reach the other side, with progress, cancellation, moved buffers and failures', async () => {
  const [page, worker] = pair()
  serve(worker, { counter })
  const remote = connect(page).service<typeof counter>('counter')
  expect(await remote.add(2, 3)).toBe(5)
  const seen: number[] = []
  expect(await remote.steps(3, (step) => seen.push(step))).toBe('done')
  // The callbacks were posted before the answer and a port keeps the order, so all three steps are
  // in by now.
  expect(seen).toEqual([1, 2, 3])
  await expect(remote.refuse()).rejects.toMatchObject({ name: 'TypeError', message: 'no room', code: 'full' })
  const stop = new AbortController()
  const stopped = remote.untilStopped(stop.signal)
  stop.abort()
  expect(await stopped).toBe('stopped')
  expect(await remote.untilStopped(stop.signal)).toBe('not begun')
  expect([...(await remote.bytes())]).toEqual([1, 2, 3])
})

test('calls to a worker that has ended, or never started, are rejected instead of waiting for ever', async () => {
  // Nobody serves the other port, so the call stays open until the channel is ended.
  const channel = connect(pair()[0])
  const remote = channel.service<typeof counter>('counter')
  const waiting = remote.add(1, 2)
  channel.end('taken over')
  await expect(waiting).rejects.toThrow('taken over')
  await expect(remote.add(1, 2)).rejects.toThrow('taken over')

  const worker = Object.assign(new EventTarget(), { postMessage: () => {} })
  const lost = connect(worker as Endpoint)
    .service<typeof counter>('counter')
    .add(1, 2)
  // No message has come from this endpoint yet, which is why the error counts as a failed start.
  worker.dispatchEvent(new Event('error'))
  await expect(lost).rejects.toThrow('did not start')
})
