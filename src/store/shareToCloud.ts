import type { DataType } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { type Cloud, cloudOf } from '@/utils/cloudOf'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { showOutcome, tellFailure } from '@/utils/whyFailed'
import type { Operation } from './Operation'
import { SHARING, type Share } from './slices/online'

export interface ShareRequest extends Omit<Share, 'progress'> {
  /** The file to send, as it is called there, and what it is. */
  path: string
  fileName: string
  type: DataType
}

const running = new Map<string, AbortController>()
const keyOf = ({ module, name }: Share) => JSON.stringify([module, name])

export const stopSharing = (share: Share) => running.get(keyOf(share))?.abort()

/** How long a finished share is still shown, in ms. */
const afterglow = 2000

/**
 * Sends a file to the account's cloud and opens it to everybody. It goes on whatever page is open, and says itself how it
 * ended. Answers the id that the data have there, or false.
 */
export const shareToCloud =
  ({ path, fileName, type, ...share }: ShareRequest): Operation<string | false> =>
  async (dispatch, getState) => {
    const { Prompt, Profile, Application } = words()
    const cloud = cloudOf(getState().user.currentUser)
    const key = keyOf(share)
    if (!cloud || running.has(key)) {
      Toast.show(cloud ? Prompt.SHARING : Prompt.PLEASE_LOGIN_AND_SHARE)
      return false
    }
    const stop = new AbortController()
    running.set(key, stop)
    let progress = 0
    const report = (next: number) => {
      progress = next
      dispatch(SHARING({ ...share, progress }))
    }
    report(0)
    try {
      const onProgress = (percent: number) => {
        const tenth = Math.min(9, Math.floor(percent / 10)) / 10
        if (tenth > progress) report(tenth)
      }
      const id = await cloud.upload(path, fileName, type, onProgress, stop.signal)
      if (await isOpened(cloud, id)) Toast.show(Prompt.SHARE_SUCCESS)
      else showOutcome('', `${Application.SHARED_UNSEEN} ${isolated(Profile.IMPORT)}`)
      report(1)
      setTimeout(() => {
        if (!running.has(key)) dispatch(SHARING(share))
      }, afterglow)
      return id
    } catch (error) {
      dispatch(SHARING(share))
      if (!stop.signal.aborted) {
        tellFailure(Prompt.SHARE_FAILED, error)
      }
      return false
    } finally {
      running.delete(key)
    }
  }

/** What has arrived stays, also when nobody else may see it yet. */
const isOpened = (cloud: Cloud, id: string) =>
  cloud.shareData(id, true).catch((error) => {
    console.warn(`The data can't be opened to others: ${error}`)
    return false
  })
