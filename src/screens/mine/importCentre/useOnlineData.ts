/*
 * Lists what an account keeps in its cloud and carries out changes to it. `getOnlineData` fetches
 * a single page and keeps nothing, while the hook gathers pages for a screen; both get them
 * through `read`. The hook loads nothing by itself: `reload` has to bring page 1 before `loadMore`
 * does anything. Changes go to the cloud first, and when it agrees `change` adapts the one row in
 * place, without loading the list again.
 */
import { useRef, useState } from 'react'
import type { OnlineDataItem, OnlinePage } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { network } from '@/platform/network'
import { useStore } from '@/store'
import { type Cloud, cloudOf } from '@/utils/cloudOf'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { showOutcome, tellFailure } from '@/utils/whyFailed'
import { whyNotOnline } from '@/utils/whyNotOnline'

const pageSize = 100
/** Friends are kept among the account's data, too. */
const friendList = 'friend.list'
const download = 'DOWNLOAD'

/**
 * One permission to download is enough, whatever other settings the item has.
 */
export const isPublic = ({ authorizeSetting }: OnlineDataItem) =>
  authorizeSetting?.some(({ dataPermissionType }) => dataPermissionType === download)

/**
 * An item in one of these states isn't offered for publishing; one with `PUBLISH_FAILED` or
 * `UNPUBLISHED` is, provided it has a list of services.
 */
const inPublishing = ['PUBLISHED', 'PUBLISHING', 'DOES_NOT_INVOLVE']
export const isPublishable = ({ dataItemServices, serviceStatus }: OnlineDataItem) =>
  Boolean(dataItemServices) && !inPublishing.includes(serviceStatus)

/** One page of what an account keeps in its cloud, with the number of all that it keeps there. */
async function read(cloud: Cloud, page: number, size: number): Promise<OnlinePage<OnlineDataItem>> {
  // `total` is passed on as the cloud gives it, so it also counts the items that the next line
  // leaves out.
  const { content, total }: OnlinePage<OnlineDataItem> = JSON.parse(await cloud.datas(page, size))
  const found = content.filter(({ fileName }) => !fileName.includes(friendList))
  // Ids may come as numbers. As text, 8 becomes '8', which is what the rest of the code compares
  // and passes on.
  return { total, content: found.map((item) => ({ ...item, id: String(item.id) })) }
}

/** For those who need no reason when there is nothing. */
export async function getOnlineData(
  user: { userType?: string },
  currentPage: number,
  size: number,
  onTotal: (total: number) => void = () => {},
): Promise<OnlineDataItem[]> {
  try {
    const cloud = cloudOf(user)
    const { content, total } = cloud ? await read(cloud, currentPage, size) : { content: [], total: 0 }
    // An empty page reports no total, so the caller keeps the number it had.
    if (content.length > 0) onTotal(total)
    return content
  } catch (error) {
    console.warn(`The data in the cloud can't be listed: ${error}`)
    // Only a missing network is told to the user; other failures go to the log and look like an
    // empty page.
    if (!network.isReachable()) Toast.show(words().Prompt.NETWORK_ERROR)
    return []
  }
}

/** What the account keeps in its cloud, page by page. The guest has nothing there. */
export function useOnlineData() {
  const cloud = cloudOf(useStore(({ user }) => user.currentUser))
  const [items, setItems] = useState<OnlineDataItem[]>([])
  const [isLoading, setLoading] = useState(false)
  // A ref, because it changes at once: a second `load` before the next render already sees that
  // one is running.
  const place = useRef({ page: 0, isLast: false, isLoading: false })

  async function load(page: number): Promise<void> {
    if (!cloud || place.current.isLoading) return
    place.current.isLoading = true
    // Only further pages show as loading; the first one, or a reload, doesn't.
    setLoading(page > 1)
    try {
      const { content, total } = await read(cloud, page, pageSize)
      // Set only after a success, so `loadMore` asks for a failed page again. The end is reckoned
      // from the total, not from the rows, since some are filtered out: with 250 items, page 2
      // gives 200 and goes on, page 3 gives 300 and is the last.
      place.current = { page, isLast: page * pageSize >= total, isLoading: true }
      // Page 1 replaces the list, later ones are added to its latest state, so a change made while
      // the page was loading isn't lost.
      setItems((before) => (page === 1 ? content : [...before, ...content]))
    } catch (error) {
      console.warn(`The account's data in the cloud can't be listed: ${error}`)
      Toast.show(whyNotOnline(error) || words().Prompt.NETWORK_ERROR)
    } finally {
      place.current.isLoading = false
      setLoading(false)
    }
  }

  /** Says how a change went; `after` is what has become of the item, nothing when it is gone. */
  async function change(
    item: OnlineDataItem,
    work: Promise<boolean> | undefined,
    [success, failure, hint = '']: [success: string, failure: string, hint?: string],
    after?: OnlineDataItem,
  ): Promise<void> {
    try {
      // Without a cloud `work` is undefined, which counts as a failure just as false does.
      if (!(await work)) return Toast.show(failure)
      // `flatMap` does both: a row with `after` is exchanged, and without it the empty array drops
      // the row.
      setItems((all) => all.flatMap((each) => (each.id === item.id ? (after ?? []) : each)))
      showOutcome(success, hint)
    } catch (error) {
      tellFailure(failure, error)
    }
  }

  return {
    items,
    address: cloud?.address ?? '',
    isLoading,
    reload: () => load(1),
    async loadMore() {
      if (place.current.page > 0 && !place.current.isLast) await load(place.current.page + 1)
    },
    async publish(item: OnlineDataItem) {
      const { Prompt, Application, Profile } = words()
      Toast.show(Prompt.PUBLISHING)
      const hint = `${Application.PUBLISHED_UNSEEN} ${isolated(Profile.MY_SERVICE)}`
      // The row is shown as published as soon as the cloud accepts the request. The `RESTMAP`
      // entry added here is the one `removeService` filters out again.
      await change(item, cloud?.publish(item.id), [Prompt.PUBLISH_SUCCESS, Prompt.PUBLISH_FAILED, hint], {
        ...item,
        serviceStatus: 'PUBLISHED',
        dataItemServices: [...item.dataItemServices, { serviceType: 'RESTMAP', serviceName: '' }],
      })
    },
    /** Takes back what `publish` has made; the data stay. */
    async removeService(item: OnlineDataItem) {
      const { Prompt } = words()
      Toast.show(Prompt.DELETING_SERVICE)
      const success = `${item.fileName}  ${Prompt.DELETED_SUCCESS}`
      // The `false` turns the same request into a withdrawal.
      await change(item, cloud?.publish(item.id, false), [success, Prompt.FAILED_TO_DELETE], {
        ...item,
        serviceStatus: 'UNPUBLISHED',
        dataItemServices: item.dataItemServices.filter(({ serviceType }) => serviceType !== 'RESTMAP'),
      })
    },
    async remove(item: OnlineDataItem) {
      const { Prompt } = words()
      Toast.show(Prompt.DELETING_DATA)
      // No `after` is given, so the row leaves the list.
      await change(item, cloud?.removeData(item.id), [Prompt.DELETED_SUCCESS, Prompt.FAILED_TO_DELETE])
    },
    async turnPublic(item: OnlineDataItem) {
      const { Prompt } = words()
      const next = !isPublic(item)
      // Permissions of other kinds are kept in both directions; only the one to download is added
      // or taken away.
      const others = item.authorizeSetting.filter(({ dataPermissionType }) => dataPermissionType !== download)
      await change(item, cloud?.shareData(item.id, next), [Prompt.SETTING_SUCCESS, Prompt.SETTING_FAILED], {
        ...item,
        authorizeSetting: next ? [...others, { dataPermissionType: download }] : others,
      })
    },
  }
}
