import { http } from '@/platform/http'
import { onlineService } from '@/platform/onlineService'
import { createQueue } from '@/platform/queue'
import type { ToServiceWorker } from '@/platform/serviceWorkerMessages'
import { onlineUser } from './currentUser'
import type { MessageEnvelope } from './MessageEnvelope'
import { noticeOf } from './noticeOf'

const keeper = async () => globalThis.navigator?.serviceWorker?.getRegistration()
let hasAsked = false
/** Whose letters this device is told of while it is closed, and when the service was asked for it. */
let alias: { userId: string; since: number } | undefined
/** Milliseconds after which it is asked again: it may go on with an older copy of its data. */
const trust = 3_600_000
const inTurn = createQueue()

async function forgetAddress(): Promise<void> {
  const address = await (await keeper())?.pushManager?.getSubscription()
  await address?.unsubscribe().catch((error) => console.warn(`Notices may still come: ${error}`))
}

async function ask(path: string, json?: object) {
  const method = json ? 'POST' : 'GET'
  const answer = await http.send(`${onlineService}/v3/${path}`, { method, json, withSession: true })
  if (!answer.ok) throw new Error(`The service answers ${answer.status}`)
  return answer.json()
}

/**
 * Notices of the device: by the application while that is open, also behind others, and by the team's service while it
 * is closed. That reaches a device by the push service of its browser's maker, which can't read what it passes on.
 */
export const PushNotifications = {
  areAllowed: (): boolean => globalThis.Notification?.permission === 'granted',

  /** Asked when somebody writes or makes a friend, and then expects letters; browsers want a tap for it. */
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

  /** Nothing when the device was told of it while the application was closed. */
  async sendLocalNotification(envelope: MessageEnvelope): Promise<void> {
    const notice = noticeOf(envelope)
    if (!notice) return
    const { id, groupID: tag } = envelope.user
    const shown = { title: notice.title, body: notice.text, tag, letter: `${id} ${envelope.time}` }
    const worker = (await keeper())?.active
    worker?.postMessage({ notice: shown } satisfies ToServiceWorker)
  },

  /** From now on this device is told of the letters of an account, the one that is logged in. */
  setAlias(userId: string): Promise<void> {
    // Also without a network, nobody hears of the letters of who was here before.
    if (alias && alias.userId !== userId) void PushNotifications.deleteAlias()
    alias ??= { userId, since: 0 }
    const mine = alias
    return inTurn(async () => {
      const pushes = (await keeper())?.pushManager
      const isKnown = Date.now() - mine.since < trust
      if (mine !== alias || isKnown || !pushes || !PushNotifications.areAllowed()) return
      const { key } = await ask('device')
      // A browser that can't reach its maker isn't asked again at once.
      mine.since = Date.now()
      // An address that another team's server has asked for is of no use to this one.
      const subscribe = () => pushes.subscribe({ userVisibleOnly: true, applicationServerKey: key })
      const address = await subscribe().catch(async () => {
        await forgetAddress()
        return subscribe()
      })
      await ask('device', { ...address.toJSON(), alias: userId })
      if (mine !== alias) await forgetAddress()
    })
  },

  /** At once, whatever is under way. The service hears of it when it next tells this device something. */
  deleteAlias(): Promise<void> {
    alias = undefined
    const gone = forgetAddress()
    return inTurn(() => gone)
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
