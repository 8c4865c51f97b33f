/*
 * Runs `recordFilm` against a faked recorder, camera and file store under a faked clock, so that a
 * minute of film takes no time. The tests follow blocks from the recorder into `append` and check
 * what is left when the limit, a full device, a lost camera or a failing recorder ends the film.
 * The last one checks which kind of film is chosen.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platform } from './platform'
import { filmEnding, recordFilm } from './recordFilm'

/** Gives a block a second while it records, as browsers do, and the last one when it ends. */
class Recorder extends EventTarget {
  static isTypeSupported = () => true
  state = 'inactive'
  #timer: ReturnType<typeof setInterval> | undefined
  start(pause: number) {
    this.state = 'recording'
    this.#timer = setInterval(() => this.#give(), pause)
  }
  /**
   * The order matters: the last block must come before "stop", because `recordFilm` then waits
   * just for the blocks already in its queue.
   */
  stop() {
    this.state = 'inactive'
    clearInterval(this.#timer)
    this.#give()
    this.dispatchEvent(new Event('stop'))
  }
  #give() {
    this.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob(['block']) }))
  }
}

/** What the camera sees, until it is taken away. */
const picture = new EventTarget()
/**
 * Shared by the tests, so listeners of earlier films stay on `picture`. They do no harm: their
 * recorders are inactive by then, and `stop` passes over those.
 */
const stream = { getVideoTracks: () => [picture] } as unknown as MediaStream

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('MediaRecorder', Recorder)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// `room` is how many blocks fit, `blocks` how many must be kept, and `taken` the second at which
// the camera goes.
test.each([
  ['ends at its limit', Infinity, 60, Infinity, undefined],
  ['keeps what came before the device was full', 10, 10, Infinity, 'full'],
  ['keeps what came before the camera was taken away', Infinity, 20, 20, 'The camera has gone'],
])('a film %s', async (_, room, blocks, taken, fault) => {
  let written = 0
  const files = {
    append: async () => {
      if (written >= room) throw new Error('full')
      written++
    },
    remove: vi.fn(),
  }
  const { film } = recordFilm(stream, '/film.webm', 60_000, files)
  if (taken < Infinity) setTimeout(() => picture.dispatchEvent(new Event('ended')), taken * 1000)
  // Blocks have to reach the file during the film, not at its end.
  await vi.advanceTimersByTimeAsync(5000)
  // The page may die now.
  expect(written).toBeGreaterThanOrEqual(4)
  // 61 seconds in all, just past the limit of 60.
  await vi.advanceTimersByTimeAsync(56_000)
  expect(await film).toEqual({
    path: '/film.webm',
    fault: fault && expect.objectContaining({ message: fault }),
  })
  expect(written).toBeGreaterThanOrEqual(blocks)
  // Stopping gives one more block: a camera lost after 20 ticks can leave 21.
  expect(written).toBeLessThanOrEqual(blocks + 1)
  expect(files.remove).not.toHaveBeenCalled()
})

test('a film of which nothing could be kept is no film', async () => {
  // Serves as `remove` too: that failure must not hide "full", the reason why the film was lost.
  const fail = async () => Promise.reject(new Error('full'))
  const { film, stop } = recordFilm(stream, '/film.webm', 60_000, {
    append: fail,
    remove: fail,
  })
  // Waits for the rejection before `stop` causes it, or it would count as unhandled.
  const lost = expect(film).rejects.toThrow('full')
  stop()
  await vi.advanceTimersByTimeAsync(0)
  await lost
})

test('a recorder that fails without an end leaves nobody waiting', async () => {
  // Its state stays "inactive", so `recordFilm` doesn't stop it and no "stop" event comes. The
  // error alone has to settle the film.
  class Silent extends Recorder {
    override start() {
      const error = new DOMException('No encoder', 'UnknownError')
      setTimeout(() => this.dispatchEvent(Object.assign(new Event('error'), { error })))
    }
  }
  vi.stubGlobal('MediaRecorder', Silent)
  const files = { append: vi.fn(), remove: vi.fn(async () => {}) }
  const lost = expect(recordFilm(stream, '/film.mp4', 60_000, files).film).rejects.toThrow('No encoder')
  await vi.advanceTimersByTimeAsync(10)
  await lost
})

test.each([
  ['an iPhone that also knows "webm"', 'ios', ['mp4', 'webm'], 'mp4'],
  ['another device', 'android', ['mp4', 'webm'], 'webm'],
  ['a browser that only knows "mp4"', 'android', ['mp4'], 'mp4'],
  ['a browser without an encoder', 'ios', [], undefined],
  ['a browser without a recorder', 'ios', undefined, undefined],
] as const)(
  '%s records its own kind of films, or none',
  (_, os, kinds: readonly string[] | undefined, ending) => {
    platform.os = os
    const isTypeSupported = (kind: string) => kinds!.some((each) => kind === `video/${each}`)
    // Without `kinds` the recorder itself is undefined, and `filmEnding` must still throw its own
    // error rather than a `TypeError`.
    vi.stubGlobal('MediaRecorder', kinds && { isTypeSupported })
    if (ending) expect(filmEnding()).toBe(ending)
    else expect(filmEnding).toThrow(expect.objectContaining({ name: 'NotSupportedError' }))
  },
)
