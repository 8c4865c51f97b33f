import { PositionError } from '../position'
import type { ExternalReceiver } from './externalReceiver'
import type { HeardPosition } from './heardPosition'

/** How long, in ms, until a receiver that isn't there is looked for again. */
const pause = 5000

export interface Connection {
  /** Settles with the first try; rejects when the receiver isn't there yet. Tries go on either way. */
  first: Promise<void>
  end(): Promise<void>
}

/** Connects a receiver as soon as it is there, and again whenever it was lost: unplugged, switched off, out of reach. */
export function keepConnected(
  find: () => Promise<ExternalReceiver | undefined>,
  position: Pick<HeardPosition, 'hear' | 'lose'>,
): Connection {
  let isOver = false
  let close: (() => Promise<void>) | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const hangUp = async () => {
    const closing = close
    close = undefined
    // What has gone can't be closed in good order.
    await closing?.().catch(() => {})
  }
  const tryLater = () => {
    clearTimeout(timer)
    if (!isOver) timer = setTimeout(() => connect().catch(() => {}), pause)
  }
  const lose = (reason: string) => {
    position.lose(reason)
    void hangUp().then(tryLater)
  }
  const connect = async () => {
    try {
      const receiver = await find()
      if (!receiver) throw new PositionError('unavailable', 'The chosen receiver is not connected')
      close = await receiver.open(position.hear, lose)
      if (isOver) await hangUp()
    } catch (error) {
      position.lose(String(error))
      tryLater()
      throw error
    }
  }

  return {
    first: connect(),
    async end() {
      isOver = true
      clearTimeout(timer)
      await hangUp()
    },
  }
}
