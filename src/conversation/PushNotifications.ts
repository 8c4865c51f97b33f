import { http } from '@/platform/http'
import { onlineService } from '@/platform/onlineService'
import { onlineUser } from './currentUser'
import type { MessageEnvelope } from './MessageEnvelope'
import { noticeOf } from './noticeOf'

const keeper = async () => globalThis.navigator?.serviceWorker?.getRegistration()
let hasAsked = false
/** Whose letters this device is told of while it is closed, as far as this start has seen to it. */
let aliasHere: string | undefined

async function ask(path: string, json?: object) {
  const method = json ? 'POST' : 'GET'
  const answer = await http.send(`${onlineService}/v3/${path}`, { method, json, withSession: true })
  if (!answer.ok) throw new Error(`The service answers ${answer.status}`)
  return answer.json()
}

/**
 * Notices of the device: by the application while that is open, also behind others, and by the team's service while it is
 * closed. That reaches a device by the push service of its browser's maker, which can't read what it passes on.
 */
export const PushNotifications = {
  areAllowed: (): boolean => globalThis.Notification?.permission === 'granted',

  /** Asked when somebody writes, who then expects an answer; browsers want a tap for it. */
  askOnce(): void {
    if (hasAsked || globalThis.Notification?.permission !== 'default') return
    // A large file may have been on its way for minutes. The next message asks.
    if (!navigator.userActivation.isActive) return
    hasAsked = true
    void Notification.requestPermission().then(() => PushNotifications.init(onlineUser()?.userId))
  },

  /** Has those of the recipients told of a letter who receive none now. Nothing when it has no words for a notice. */
  async push(letter: string, recipients: readonly string[]): Promise<unknown> {
    const envelope = JSON.parse(letter) as MessageEnvelope
    if (!noticeOf(envelope)) return undefined
    return ask('push', { audience: { alias: recipients }, envelope })
  },

  /** The later notice of a conversation takes the place of the earlier one. */
  async sendLocalNotification(envelope: MessageEnvelope): Promise<void> {
    const notice = noticeOf(envelope)
    if (!notice) return
    const options = {
      body: notice.text,
      tag: envelope.user.groupID,
      renotify: true,
      icon: '/icons/quorvi-192.png',
    }
    await (await keeper())?.showNotification(notice.title, options)
  },

  /** From now on this device is told of the letters of an account, the one that is logged in. */
  async setAlias(userId: string): Promise<void> {
    const pushes = (await keeper())?.pushManager
    if (aliasHere === userId || !pushes || !PushNotifications.areAllowed()) return
    const { key } = await ask('device')
    // An address that another team's server has asked for is of no use to this one.
    const subscribe = () => pushes.subscribe({ userVisibleOnly: true, applicationServerKey: key })
    const address = await subscribe().catch(async () => {
      await (await pushes.getSubscription())?.unsubscribe()
      return subscribe()
    })
    await ask('device', { ...address.toJSON(), alias: userId })
    aliasHere = userId
  },

  /** The service hears of it when it next tells this device something. */
  async deleteAlias(): Promise<void> {
    aliasHere = undefined
    await (await (await keeper())?.pushManager?.getSubscription())?.unsubscribe()
  },

  /** Another account is none of whom the last notices were for; without one, this device hears of nobody's letters. */
  async init(userId?: string): Promise<void> {
    try {
      await PushNotifications.removeListeners()
      await (userId ? PushNotifications.setAlias(userId) : PushNotifications.deleteAlias())
    } catch (error) {
      console.warn(`Nobody tells this device of letters while it is closed: ${error}`)
    }
  },

  /** A tap on a notice leads into the application by itself. */
  addListeners(): void {},

  async removeListeners(): Promise<void> {
    for (const notice of (await (await keeper())?.getNotifications()) ?? []) notice.close()
  },
}
