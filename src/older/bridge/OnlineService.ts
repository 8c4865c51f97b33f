/*
 * Passes logins and file transfers on to the native online service and turns its answers into what
 * older callers expect. Failures are logged rather than thrown: login and logout then give
 * undefined, while transfers call onFailure. Each transfer carries its own handlers, path and
 * name, so several can run side by side.
 */
import { logFailure } from '@/bridge/operations'
import { native } from '@/bridge/registry'

type Handler = (event: { path: string; name: string; progress?: number }) => void

interface Handlers {
  onProgress?: Handler
  onComplete?: Handler
  onFailure?: Handler
}

/** The team's online service as older callers know it. Each hears of its own transfers alone. */
export class OnlineService {
  /** True once somebody is logged in. */
  async login(userName: string, password: string): Promise<boolean | undefined> {
    try {
      // Anything but true from the service counts as false; undefined means that the call itself
      // failed.
      return (await native('OOnlineService').login(userName, password)) === true
    } catch (error) {
      logFailure('OnlineService.login', error)
    }
  }

  async logout(): Promise<boolean | undefined> {
    try {
      await native('OOnlineService').logout()
      return true
    } catch (error) {
      logFailure('OnlineService.logout', error)
    }
  }

  /**
   * Resolves once the transfer has been started, not when it ends; the handlers tell the outcome.
   */
  async download(path: string, name: string, handlers: Handlers = {}): Promise<void> {
    const about = { path, name }
    native('OOnlineService')
      .downloadFileWithCallBack(path, name, {
        onProgress: (progress) => tell(handlers.onProgress, { ...about, progress }),
        onResult: (isThere) => tell(isThere ? handlers.onComplete : handlers.onFailure, about),
      })
      .catch((error: unknown) => {
        // A rejected call reaches the same handler as a result of false.
        logFailure('OnlineService.download', error)
        tell(handlers.onFailure, about)
      })
  }

  async upload(path: string, name: string, handlers: Handlers = {}): Promise<void> {
    const about = { path, name }
    native('OOnlineService')
      .uploadFile(path, name, {
        onResult: (isThere) => tell(isThere ? handlers.onComplete : handlers.onFailure, about),
      })
      .catch((error: unknown) => {
        logFailure('OnlineService.upload', error)
        tell(handlers.onFailure, about)
      })
  }
}

function tell(handler: unknown, event: Parameters<Handler>[0]): void {
  // Handlers are optional, and anything that isn't a function is passed over.
  if (typeof handler === 'function') handler(event)
}
