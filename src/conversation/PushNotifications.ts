import type { MessageEnvelope } from './MessageEnvelope'
import { noticeOf } from './noticeOf'

const keeper = async () => globalThis.navigator?.serviceWorker?.getRegistration()
let hasAsked = false

/**
 * Notices of the device while the application is open, also behind others. Whoever has closed it isn't reached: that takes a
 * push service outside, and reads everything once it is open again.
 */
export const PushNotifications = {
  areAllowed: (): boolean => globalThis.Notification?.permission === 'granted',

  /** Asked when somebody writes, who then expects an answer; browsers want a tap for it. */
  askOnce(): void {
    if (hasAsked || globalThis.Notification?.permission !== 'default') return
    // A large file may have been on its way for minutes. The next message asks.
    if (!navigator.userActivation.isActive) return
    hasAsked = true
    void Notification.requestPermission()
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

  /** Another account is none of whom the last ones were for. */
  async removeListeners(): Promise<void> {
    for (const notice of (await (await keeper())?.getNotifications()) ?? []) notice.close()
  },
}
