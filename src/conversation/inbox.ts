import type { Delivery } from '@/platform/chatLine'
import { createQueue } from '@/platform/queue'
import { persistor, store } from '@/store'
import { handleCowork } from './coworkOperations'
import { onlineUser } from './currentUser'
import { keepLetters, type Letter } from './keepLetters'
import type { CoworkEnvelope } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'
import { readEnvelope } from './readEnvelope'

/** So many letters are handled in one go; in between the page does what its user wants. */
const most = 500

/**
 * Handles what the broker delivers, in its order. A letter is done when all that it brought is on the device; one that is of
 * no use holds up nothing. `onLogin` hears when this account has logged in somewhere.
 */
export function createInbox(onLogin: (time: number) => void) {
  const inTurn = createQueue()
  /** Ids of letters that leave nothing behind in the store. */
  let lately: string[] = []
  /** Where others are: nothing of it stays on the device, and the next one comes soon. */
  const positions = new WeakSet<Delivery>()
  const waiting: Delivery[] = []
  let isAtWork = false

  function passOn(envelope: CoworkEnvelope, id: string): void {
    if (lately.includes(id)) return
    lately = [...lately, id].slice(-most)
    handleCowork(envelope).catch((error) => console.warn(`News of a cowork: ${error}`))
  }

  /** Nothing when it has no place in the history. */
  function letterOf(delivery: Delivery, me: string): Letter | undefined {
    const { id, message } = delivery
    const letter = JSON.parse(message)
    if (letter.type === MsgConstant.MSG_LOGOUT) onLogin(letter.time)
    // What this account sends to a group or to itself comes back.
    if (letter.type === MsgConstant.MSG_LOGOUT || letter.user?.id === me) return undefined
    const envelope = readEnvelope(letter)
    if (envelope.type !== MsgConstant.MSG_COWORK) return { id, envelope }
    if (envelope.message.type === MsgConstant.MSG_COWORK_GPS) positions.add(delivery)
    passOn(envelope, id)
    return undefined
  }

  async function handle(deliveries: readonly Delivery[]): Promise<void> {
    const user = onlineUser()
    // They come again when their reader does.
    if (!user) return
    const known = new Set(store.getState().chat.handledLetters?.[user.userId])
    const letters = deliveries.flatMap((delivery) => {
      try {
        const letter = known.has(delivery.id) ? undefined : letterOf(delivery, user.userId)
        known.add(delivery.id)
        return letter ?? []
      } catch (error) {
        console.warn(`A letter is passed over: ${error}`)
        return []
      }
    })
    if (letters.length > 0) await keepLetters(user, letters)
    // The broker gives out few at a time: on a full device, positions mustn't take the place of the next ones.
    for (const delivery of deliveries) if (positions.has(delivery)) delivery.done()
    // The next ones needn't wait until the device has kept the others.
    void persistor.kept().then(() => {
      for (const delivery of deliveries) if (!positions.has(delivery)) delivery.done()
    })
  }

  async function _startConsumeMessage(): Promise<void> {
    if (isAtWork) return
    isAtWork = true
    while (waiting.length > 0) {
      await inTurn(() => handle(waiting.splice(0, most))).catch((error) =>
        console.error(`Letters come again: ${error}`),
      )
      await new Promise((resolve) => setTimeout(resolve))
    }
    isAtWork = false
  }

  return {
    _enqueueMessage(delivery: Delivery): void {
      waiting.push(delivery)
      void _startConsumeMessage()
    },
    _startConsumeMessage,
    /** Handles one before those that wait. */
    _receiveMessage: (delivery: Delivery): Promise<void> => inTurn(() => handle([delivery])),
  }
}
