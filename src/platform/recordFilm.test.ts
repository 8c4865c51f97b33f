import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { recordFilm } from './recordFilm'

/** Gives a block a second while it records, as browsers do, and the last one when it ends. */
class Recorder extends EventTarget {
  static isTypeSupported = () => true
  state = 'inactive'
  #timer: ReturnType<typeof setInterval> | undefined
  start(pause: number) {
    this.state = 'recording'
    this.#timer = setInterval(() => this.#give(), pause)
  }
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

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('MediaRecorder', Recorder)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each([
  ['ends at its limit', Infinity, 60, false],
  ['keeps what came before the device was full', 10, 10, true],
])('a film %s', async (_, room, blocks, isCut) => {
  let written = 0
  const files = {
    append: async () => {
      if (written >= room) throw new Error('full')
      written++
    },
    remove: vi.fn(),
  }
  const { film } = recordFilm({} as MediaStream, '/film.webm', 60_000, files)
  await vi.advanceTimersByTimeAsync(5000)
  // The page may die now.
  expect(written).toBeGreaterThanOrEqual(4)
  await vi.advanceTimersByTimeAsync(56_000)
  expect(await film).toEqual({ path: '/film.webm', isCut })
  expect(written).toBeGreaterThanOrEqual(blocks)
  expect(written).toBeLessThanOrEqual(blocks + 1)
  expect(files.remove).not.toHaveBeenCalled()
})

test('a film of which nothing could be kept is no film', async () => {
  const fail = async () => Promise.reject(new Error('full'))
  const { film, stop } = recordFilm({} as MediaStream, '/film.webm', 60_000, {
    append: fail,
    remove: fail,
  })
  const lost = expect(film).rejects.toThrow('full')
  stop()
  await vi.advanceTimersByTimeAsync(0)
  await lost
})
