import { OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { settings } from '@/constants/settings'
import { words } from '@/language'
import { network } from '@/platform/network'
import { onlineService } from '@/platform/onlineService'
import { deleteDownloadFile, downloadFile, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { givenSamples } from '@/utils/givenSamples'
import { type PublishedFile, publishedFiles } from '@/utils/publishedFiles'
import { Toast } from '@/utils/toast'
import { whyNotOnline } from '@/utils/whyNotOnline'
import { importWorkspace } from '../importWorkspace'
import type { Module, Sample } from '../mapModules/Module'

/** Sample data that the user may fetch. */
export interface SampleOffer extends PublishedFile {
  name: string
  /** The module whose tile shows how far it is. */
  moduleKey?: string
}

const prompt = () => words().Prompt

/** What its archive, and its folder in the cache, are called. */
const packageName = ({ name }: Sample) => (name.endsWith('_EXAMPLE') ? name : `${name}_EXAMPLE`)

async function workspaceIn(folder: string): Promise<string | undefined> {
  const [workspace] = await FileTools.getFilterFiles(folder)
  return workspace?.filePath
}

/** The sample workspace that lies on this device for a module, if one does. */
export async function cachedSample(samples: readonly Sample[]): Promise<string | undefined> {
  for (const sample of samples) {
    const workspace = await workspaceIn(`${ConstPath.CachePath}${packageName(sample)}`)
    if (workspace) return workspace
  }
  return undefined
}

/** Whether the account has a map, or the scene, of a sample workspace. The user may have deleted some of it. */
async function isInAccount(workspace: string, userName?: string): Promise<boolean> {
  const folders = ConstPath.RelativePath
  const scene = workspace.replace(/^.*\/|\.[^.]*$/g, '')
  const maps = (await OMap.getMapsByFile(workspace)) ?? []
  const paths = [`${folders.Scene}${scene}.pxp`, ...maps.map((map) => `${folders.Map}${map}.xml`)]
  const found = await Promise.all(paths.map((path) => FileTools.fileIsExist(accountFolder(userName) + path)))
  return found.includes(true)
}

/** Whether whoever is at work has something of these sample data. Others may have fetched them for themselves. */
export async function hasSample(name: string): Promise<boolean> {
  const workspace = await cachedSample([{ name, mapName: name }])
  return workspace !== undefined && isInAccount(workspace, store.getState().user.currentUser.userName)
}

const isAtWork = (userName?: string) => store.getState().user.currentUser.userName === userName

/** Takes a sample workspace into an account. Answers whether that brought something, and tells the user when it didn't. */
async function importSample(workspace: string, userName?: string): Promise<boolean> {
  const { scenes, maps } = await importWorkspace(workspace, userName).catch((error) => {
    console.warn(`The sample data can't be imported: ${error}`)
    return { scenes: false, maps: [] }
  })
  const isThere = scenes || maps.length > 0
  if (isAtWork(userName) && (scenes || !isThere))
    Toast.show(scenes ? prompt().IMPORTED_SUCCESS : prompt().FAILED_TO_IMPORT)
  return isThere
}

/** Takes a sample workspace that lies on this device into an account, once: what was deleted there doesn't come back. */
export const giveSample = (workspace: string, userName?: string): Promise<boolean> =>
  givenSamples.give(
    workspace,
    userName,
    async () =>
      (await givenSamples.has(workspace, userName)) ||
      (await isInAccount(workspace, userName)) ||
      importSample(workspace, userName),
  )

/** Which of these sample data can be fetched. Nothing is known when nobody answers. */
export async function publishedSamples(samples: readonly Sample[]): Promise<SampleOffer[] | undefined> {
  const names = new Map(samples.map((sample) => [`${packageName(sample)}.zip`, sample.name]))
  if (names.size === 0) return []
  return publishedFiles(onlineService, settings.sampleDataPublisher, [...names.keys()]).then(
    (files) => files.map((file) => ({ ...file, name: names.get(file.fileName)! })),
    (error) => {
      console.warn(String(error))
      return undefined
    },
  )
}

/** The first sample data that can be fetched for a module. Nothing when the user isn't to be asked. */
export async function findOffer(module: Module, language: string): Promise<SampleOffer | undefined> {
  if (!network.isReachable()) return undefined
  const offers = (await publishedSamples(module.getExampleName(language))) ?? []
  // Who reads neither Chinese nor Japanese would look for the map by a name that says nothing to them.
  const readsHan = language === 'CN' || language === 'JA'
  const offer = offers.find(({ name }) => readsHan || !/\p{Script=Han}/u.test(name)) ?? offers[0]
  if (!offer) return undefined
  const { downloads, ignoreDownloads } = store.getState().down
  const isKnown = [...downloads, ...ignoreDownloads].some(({ id }) => id === offer.id)
  return isKnown ? undefined : { ...offer, moduleKey: module.key }
}

/**
 * Gives sample data to the account at work, and fetches them if they aren't on this device yet, while the user goes on.
 * Answers whether they are there for whoever is at work by then.
 */
export async function fetchSample({ id, url, fileName, name, moduleKey }: SampleOffer): Promise<boolean> {
  if (store.getState().down.downloads.some((download) => download.id === id)) return false
  const { userName } = store.getState().user.currentUser
  const archive = ConstPath.CachePath + fileName
  const folder = archive.replace(/\.zip$/, '')
  let isThere = false
  try {
    await givenSamples.forget(folder, userName)
    if (!(await workspaceIn(folder))) {
      await store.dispatch(
        downloadFile({
          key: id,
          fromUrl: url,
          toFile: archive,
          background: true,
          fileName: name,
          progressDivider: 1,
          module: moduleKey,
        }),
      )
      await FileTools.unZipFile(archive, folder)
    }
    const workspace = await workspaceIn(folder)
    if (!workspace) throw new Error(`${fileName} holds no workspace`)
    isThere = await giveSample(workspace, userName)
  } catch (error) {
    console.warn(`The sample data can't be fetched: ${error}`)
    if (isAtWork(userName)) Toast.show(whyNotOnline(error) || prompt().FAILED_TO_IMPORT)
  } finally {
    await FileTools.deleteFile(archive)
    // What lies there counts as fetched, and would never be offered again.
    if (!isThere) await FileTools.deleteFile(folder)
    await store.dispatch(deleteDownloadFile({ id }))
  }
  return isThere && isAtWork(userName)
}
