/*
 * Keeps the list of what the signed-in account has published and lets a screen extend it, share
 * its entries or delete them. `load` fetches one page and merges it into the state, and `reload`
 * and `loadMore` only choose which page that is. A ref beside the state remembers the last page
 * that arrived and whether a request is running. Changes are made on the server first and in the
 * list only after it agreed.
 */
import { useRef, useState } from 'react'
import type { OnlinePage, PublishedService } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { useStore } from '@/store'
import { cloudOf } from '@/utils/cloudOf'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { whyNotOnline } from '@/utils/whyNotOnline'

const pageSize = 9
const read = 'READ'

export const isPublic = ({ authorizeSetting }: PublishedService) =>
  authorizeSetting?.some(({ permissionType }) => permissionType === read)

/** What the account has published, page by page. Nothing is known before the first page has come. */
export function useServices() {
  const cloud = cloudOf(useStore(({ user }) => user.currentUser))
  const [services, setServices] = useState<PublishedService[]>()
  const [total, setTotal] = useState(0)
  // A ref, because a second call in the same render must already see `isLoading`; state would
  // still show it the old value.
  const pages = useRef({ count: 0, isLoading: false })
  // With 18 entries of 20 this is false and page 3 can follow. Before the first answer it is false
  // as well.
  const isWhole = services !== undefined && services.length >= total

  async function load(page: number): Promise<void> {
    if (!cloud || pages.current.isLoading) return
    pages.current.isLoading = true
    try {
      const answer: OnlinePage<PublishedService> = JSON.parse(await cloud.services(page, pageSize))
      // Ids become strings here, so that the comparisons with `===` hold between pages.
      const found = answer.content.map((service) => ({ ...service, id: String(service.id) }))
      const isNew = ({ id }: PublishedService) => !found.some((each) => each.id === id)
      // Page 1 replaces the list. On later pages an entry that is listed already gives way to its
      // new copy, so none appears twice.
      setServices((before = []) => (page === 1 ? found : [...before.filter(isNew), ...found]))
      setTotal(answer.total)
      // Set only after success: a page that failed is asked for again by the next `loadMore`.
      pages.current.count = page
    } catch (error) {
      console.warn(`The services can't be listed: ${error}`)
      Toast.show(whyNotOnline(error) || words().Application.LOGIN_ENDED)
    } finally {
      pages.current.isLoading = false
    }
  }

  return {
    services,
    isWhole,
    reload: () => load(1),
    async loadMore() {
      if (!isWhole && pages.current.count > 0) await load(pages.current.count + 1)
    },

    /** Private ones become public, and the other way round. */
    async turnPublic(service: PublishedService) {
      const { Prompt } = words()
      const next = !isPublic(service)
      try {
        // Without a signed-in account the result is undefined, which counts as a refusal.
        if (!(await cloud?.shareService(service.id, next))) return Toast.show(Prompt.SETTING_FAILED)
        const others = service.authorizeSetting.filter(({ permissionType }) => permissionType !== read)
        const changed = {
          ...service,
          authorizeSetting: next ? [...others, { permissionType: read }] : others,
        }
        setServices((all = []) => [...all.filter(({ id }) => id !== service.id), changed])
        Toast.show(Prompt.SETTING_SUCCESS)
      } catch (error) {
        tellFailure(Prompt.SETTING_FAILED, error)
      }
    },

    /** What the server didn't agree to may have gone all the same, on another device: the list is read again then. */
    async remove(service: PublishedService) {
      const { Prompt } = words()
      try {
        if (!(await cloud?.removeService(service.id))) throw new Error('the server said no')
        setServices((all = []) => all.filter(({ id }) => id !== service.id))
        // Otherwise a complete list of 5 would become 4 of 5 and ask for a page that isn't there.
        setTotal((before) => before - 1)
        Toast.show(Prompt.DELETED_SUCCESS)
      } catch (error) {
        tellFailure(Prompt.FAILED_TO_DELETE, error)
        await load(1)
      }
    },
  }
}
