import { EventConst } from '@/engine/codes/EventConst'
import type { Delivery } from '@/platform/chatLine'
import { forward, logFailure } from './operations'
import { native } from './registry'
import { type Subscription, subscribe } from './subscribe'

let receiving: Subscription | undefined

function removeReceiver(): void {
  receiving?.remove()
  receiving = undefined
}

/** Letters, groups and files between the devices of a team. */
export const OMessageService = {
  ...forward('OMessageService', {
    connectService: [],
    disconnectionService: [],
    declareSession: [],
    exitSession: [],
    sendMessage: [],
    sendFileWithThirdServer: [],
    receiveFileWithThirdServer: [],
    sendFileWithMQ: [],
    receiveFileWithMQ: [],
    receiveMessage: [],
    resume: [],
    suspend: [],
  }),
  /**
   * False: another device of this account receives. Whoever has handled a letter calls its `done`; one that wasn't done comes
   * again after a break.
   */
  async startReceiveMessage(
    userId: string,
    handlers?: { callback?: (delivery: Delivery) => void },
  ): Promise<boolean> {
    try {
      removeReceiver()
      if (typeof handlers?.callback === 'function')
        receiving = subscribe(EventConst.MESSAGE_SERVICE_RECEIVE, handlers.callback)
    } catch (error) {
      logFailure('OMessageService.startReceiveMessage', error)
    }
    return native('OMessageService').startReceiveMessage(userId)
  },
  async stopReceiveMessage(): Promise<void> {
    removeReceiver()
    return native('OMessageService').stopReceiveMessage()
  },
}
