import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { removeOnceFree } from '@/platform/files/removeOnceFree'
import { plainName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { fetchFromCloud, isFetching, store, type UserRecord } from '@/store'
import { cloudOf } from '@/utils/cloudOf'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotImported } from '@/utils/whyFailed'
import { run, type Task } from './importItem'

interface OnlineImport {
  /** Who wants it. */
  user: Partial<UserRecord>
  /** Nobody else's, and gone when the import has ended. */
  folder: string
  /** Brings the item into the folder and answers its path; nothing when somebody has stopped it. */
  fetch: () => Promise<string | undefined>
  /** Takes in something that came with the item, as soon as no other import runs. */
  take: (item: ExternalDataItem, work: Task['work']) => Promise<void>
}

/** Imports a data item of the account's cloud as `steps` say, whatever page is open. The user hears why it failed. */
export async function onlineImport(
  { id, fileName }: OnlineDataItem,
  steps: (by: OnlineImport) => Promise<void>,
): Promise<void> {
  const { Prompt } = words()
  const { currentUser: user } = store.getState().user
  const cloud = cloudOf(user)
  if (!cloud) return
  if (isFetching(id)) return Toast.show(Prompt.IMPORTING_DATA)
  const folder = `${unfinishedFolder}/cloud-${crypto.randomUUID()}`
  try {
    const filePath = `${folder}/${plainName(fileName)}`
    await steps({
      user,
      folder,
      async fetch() {
        const fetched = fetchFromCloud(id, (onProgress, signal) =>
          cloud.download(id, filePath, onProgress, signal),
        )
        return (await store.dispatch(fetched)) ? filePath : undefined
      },
      async take(item, work) {
        const workForUser: Task['work'] = async (...asked) => {
          if (store.getState().user.currentUser.userName !== user.userName)
            throw new Error('Somebody else has logged in meanwhile')
          return work(...asked)
        }
        await run([{ item, work: workForUser }])
      },
    })
  } catch (error) {
    tellFailure(Prompt.FAILED_TO_IMPORT, error, whyNotImported(error))
  } finally {
    void removeOnceFree(files, folder)
  }
}
