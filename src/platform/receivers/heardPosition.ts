/*
 * Turns the text of an external receiver into positions. `hear` cuts it into lines, merges what
 * their sentences say into one reading, and tells the watches whenever a latitude arrives.
 * `current` is a watch that ends with its first news or at its time limit, and `lose` tells the
 * watches of a fault that lasts until something is heard again.
 */
import { createListeners } from '../listeners'
import { eitherTo, type Fix, type Position, PositionError } from '../position'
import { type Reading, readSentence } from './nmea'

export interface HeardPosition extends Position {
  /** Takes what a receiver sends, in pieces of any length. */
  hear(text: string): void
  /** The receiver has gone. */
  lose(reason: string): void
}

/** Positions out of the sentences of an external receiver. */
export function createHeardPosition(): HeardPosition {
  const watches = createListeners<Fix | PositionError>('the position')
  let reading: Reading = {}
  let unread = ''
  /** Why nothing can be heard now. */
  let fault: PositionError | undefined

  const watch: Position['watch'] = (...listeners) => watches.add(eitherTo(...listeners))

  return {
    watch,
    current: (timeLimit = 10_000) =>
      new Promise((resolve, reject) => {
        // After a loss it fails at once instead of waiting for the time limit.
        if (fault) return reject(fault)
        const settle = () => {
          clearTimeout(timer)
          stop()
        }
        const fail = (error: PositionError) => {
          settle()
          reject(error)
        }
        const timer = setTimeout(
          () => fail(new PositionError('timeout', 'The receiver gave no position in time')),
          timeLimit,
        )
        const stop = watch((fix) => {
          settle()
          resolve(fix)
        }, fail)
      }),
    hear(text) {
      fault = undefined
      const lines = (unread + text).split('\n')
      // The last piece has no line end yet: "…*7A\n$GN" leaves "$GN" for the next call. The cut to
      // 200 characters keeps noise without line ends from growing for ever.
      unread = lines.pop()!.slice(-200)
      for (const line of lines) {
        const heard = readSentence(line)
        // Speed, heading and measured accuracy come in sentences without a latitude. They wait
        // here and go out with the next position.
        reading = { ...reading, ...heard }
        if (heard?.latitude === undefined) continue
        watches.tell({ ...reading, time: Date.now() } as Fix)
      }
    },
    lose(reason) {
      const lost = new PositionError('unavailable', reason)
      fault = lost
      watches.tell(lost)
    },
  }
}
