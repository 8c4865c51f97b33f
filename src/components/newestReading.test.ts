/*
 * Plays two readings against each other through newestReading and notes what reaches the
 * callbacks. Each reading hangs on a promise that the test ends by hand, so the table alone
 * decides which finishes first and whether closing comes before.
 */
import { expect, test, vi } from 'vitest'
import { newestReading } from './newestReading'

const fault = new Error('unread')

/** Two readings, of which each ends when it is named. An error is what a reading fails with. */
test.each<[string, (string | Error)[], ('first' | 'second' | 'close')[], unknown[]]>([
  ['in their order, the second holds', ['old', 'new'], ['first', 'second'], ['new']],
  ['overtaken, the first comes too late', ['old', 'new'], ['second', 'first'], ['new']],
  ['a late failure tells nobody', [fault, 'new'], ['second', 'first'], ['new']],
  ['the newest tells its failure', ['old', fault], ['first', 'second'], [fault]],
  ['after closing nothing comes', ['old', 'new'], ['close', 'first', 'second'], []],
  ['nor a failure', ['old', fault], ['close', 'second'], []],
])('%s', async (_, [first, second], order, heard) => {
  const told: unknown[] = []
  const readings = newestReading()
  const close = readings.open()
  const begin = (answer?: string | Error) => {
    let end = () => {}
    const read = () =>
      new Promise<unknown>((resolve, reject) => {
        // The promise runs this at once, within begin, so `end` is already the real one when a
        // step calls it.
        end = () => (answer instanceof Error ? reject(answer) : resolve(answer))
      })
    const hear = (what: unknown) => void told.push(what)
    const done = readings.begin(read, hear, hear)
    return () => {
      end()
      return done
    }
  }
  // Both begin before any step, in this order, so the second is the newest in each row.
  const ends = { first: begin(first), second: begin(second), close }
  // Waiting lets one reading's callbacks run before the next step.
  for (const step of order) await ends[step]()
  expect(told).toEqual(heard)
})

test('whoever asked goes on with the answer, also when nobody looks any more', async () => {
  const readings = newestReading()
  const close = readings.open()
  const heard = vi.fn()
  const answer = readings.begin(async () => 'read', heard, heard)
  // Closes before the awaited answer can arrive.
  close()
  expect(await answer).toBe('read')
  expect(heard).not.toHaveBeenCalled()
})
