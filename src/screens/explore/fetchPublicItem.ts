import { contentServer, type OnlineDataItem } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { extension } from '@/platform/files/path'
import { plainName, safeName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { fetchFromCloud, isFetching, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotImported } from '@/utils/whyFailed'
import { titleOf } from './publicItem'

type Item = Pick<OnlineDataItem, 'id' | 'fileName'>

/** What is known of a fetched item. Others may publish another file of the same name, so its id tells which it is. */
function placesOf(id: string) {
  const account = accountFolder(store.getState().user.currentUser.userName)
  const folder = `${account}${ConstPath.RelativePath.Temp}public/${safeName(String(id))}`
  return {
    folder,
    /** Names what has been made of it for the import. */
    note: `${folder}/placed`,
    inbox: account + ConstPath.RelativeFilePath.ExternalData,
  }
}

export const isFetched = ({ id }: Item): Promise<boolean> => files.exists(placesOf(id).note)

/**
 * Fetches what somebody has published, whatever page is open, and puts it where the account imports from. What was fetched
 * before is only put there anew. A file of no use is gone afterwards and can be fetched again.
 */
export async function fetchPublicItem(server: string | undefined, item: Item): Promise<void> {
  const { Prompt, Find, Application } = words()
  const { id, fileName } = item
  if (isFetching(id)) return Toast.show(Prompt.DOWNLOADING)
  const { folder, note, inbox } = placesOf(id)
  const bring = fetchFromCloud(id, async (onProgress, signal) => {
    const file = `${folder}/file/${plainName(fileName)}`
    if (!(await files.exists(file))) await contentServer(server!).download(id, file, onProgress, signal)
    const placed = (await files.exists(note)) ? await files.readText(note) : undefined
    try {
      await files.write(note, await place(file, inbox, item, placed))
    } catch (error) {
      await files.remove(folder)
      throw error
    }
  })
  try {
    if (await store.dispatch(bring)) Toast.show(Find.DOWNLOADED)
  } catch (error) {
    const isGone = (error as { code?: string }).code === 'not-found'
    tellFailure(Prompt.DOWNLOAD_FAILED, error, isGone ? Application.ITEM_UNSEEN : whyNotImported(error))
  }
}

/** Answers the names of what has been placed, a line each. Plot libraries are looked for in one folder alone. */
async function place(file: string, inbox: string, item: Item, before = ''): Promise<string> {
  if (!extension(item.fileName)) throw Object.assign(new Error('It has no ending'), { name: 'OfNoUse' })
  const isArchive = extension(item.fileName) === 'zip'
  const side = `${unfinishedFolder}/public-${crypto.randomUUID()}`
  const known = before.split('\n')
  const names: string[] = []
  try {
    if (isArchive) await files.unzip(file, side)
    else await files.copy(file, side)
    const libraries = `${side}/Plotting`
    if (isArchive && (await files.isDirectory(libraries))) {
      for (const { name, path, isDirectory } of await files.list(libraries))
        if (isDirectory) names.push(await placeOnce(path, inbox, 'Plotting/', name, known[names.length]))
      if (names.length > 0) await files.remove(libraries)
    }
    const isAll = names.length > 0 && (await files.list(side)).length === 0
    const wanted = isArchive ? titleOf(item) : item.fileName
    if (!isAll) names.push(await placeOnce(side, inbox, '', wanted, known[names.length]))
    return names.join('\n')
  } finally {
    await files.remove(side)
  }
}

/** Lies there once, and takes the place of nothing: others put their files there, too. Answers its name. */
async function placeOnce(
  from: string,
  inbox: string,
  folder: '' | 'Plotting/',
  wanted: string,
  before?: string,
): Promise<string> {
  const present = before && (await outline(`${inbox}/${before}`))
  if (before && present === (await outline(from))) return before
  const name =
    before && present === undefined ? before : folder + (await files.freeName(`${inbox}/${folder}`, wanted))
  await files.move(from, `${inbox}/${name}`)
  return name
}

/** The names and sizes of all that lies there; nothing when nothing does. */
async function outline(path: string): Promise<string | undefined> {
  const top = await files.entry(path)
  if (!top) return undefined
  const below = top.isDirectory ? await files.listDeep(path) : [top]
  return below
    .map((entry) => `${entry.path.slice(path.length)} ${entry.size}`)
    .sort()
    .join('\n')
}
