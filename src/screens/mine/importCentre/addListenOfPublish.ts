import { words } from '@/language'
import { http } from '@/platform/http'
import { store } from '@/store'
import { cloudOf } from '@/utils/cloudOf'
import { Toast } from '@/utils/toast'

/** Tells the user how the publishing of a data item has ended, and answers whether it went well; nothing while it goes on. */
export async function addListenOfPublish(id: string): Promise<boolean | undefined> {
  const cloud = cloudOf(store.getState().user.currentUser)
  if (!cloud) return undefined
  const answer = await http.send(`${cloud.address}/datas/${encodeURIComponent(id)}.json`, {
    withSession: true,
  })
  const { serviceStatus } = (await answer.json()) as { serviceStatus?: string }
  const { PUBLISH_SUCCESS, PUBLISH_FAILED } = words().Prompt
  if (serviceStatus === 'PUBLISHED') Toast.show(PUBLISH_SUCCESS)
  else if (serviceStatus === 'PUBLISH_FAILED') Toast.show(PUBLISH_FAILED)
  else return undefined
  return serviceStatus === 'PUBLISHED'
}
