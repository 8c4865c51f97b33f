/*
 * Finds packages of newer scripts, brings them to the device and starts the application with them.
 * An archive is downloaded to `BundlesPath`, unpacked aside and checked, and only then moved to
 * the folder named after the package. `reloadBundle` reads that folder later and checks it again
 * before loading. So `checkPackage` stands before both steps, and both rely on `folderOf` giving
 * the same place.
 */
import { AppInfo, contentServer, type OnlineDataItem } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { plainName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { loadScripts, unloadScripts } from '@/platform/loadedScripts'
import { platform } from '@/platform/platform'
import { publicServer } from '@/screens/explore/publicItem'
import type { Page } from '@/screens/explore/usePages'
import { fetchFromCloud, isFetching, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotImported } from '@/utils/whyFailed'
import { checkPackage } from './checkPackage'
import { packageKey, takesPackages } from './packageKey'
import { type PackageName, readPackageName, renews } from './packageName'

export type Package = OnlineDataItem & PackageName

/** One page of what has been published, without the packages that don't renew the running scripts. */
export async function findPackages(currentPage = 1): Promise<Page<Package>> {
  // Without a key no package could pass the check, so the server isn't even asked.
  if (!takesPackages()) return { content: [] }
  const server = publicServer(store.getState().user.currentUser)
  const found = await server.getPublicDataByTypes(['PQB'], { currentPage, keywords: `${platform.os}.bundle` })
  const running = await AppInfo.getBundleVersion()
  // Drops and extends items in one go. The content can therefore be shorter than the server's
  // page, or empty, while the rest of `found` stays as the server gave it.
  const content = found.content.flatMap((item) => {
    const name = readPackageName(item.fileName)
    // The id becomes a string because downloads are looked up by it with `===`.
    return name && renews(name, running) ? [{ ...item, ...name, id: String(item.id) }] : []
  })
  return { ...found, content }
}

/**
 * The file name comes from a server, so it passes through `plainName` before it becomes part of a
 * path.
 */
const archiveOf = ({ fileName }: Pick<Package, 'fileName'>) => ConstPath.BundlesPath + plainName(fileName)
const folderOf = ({ name }: Pick<PackageName, 'name'>) => ConstPath.BundlesPath + plainName(name)

/**
 * Looks for the archive, not for the unpacked folder. `fetchPackage` removes an archive that fails
 * to unpack or to pass the check, so such a one doesn't count as fetched.
 */
export const isOnDevice = (item: Package): Promise<boolean> => files.exists(archiveOf(item))

/** Fetches a package unless it is here, and unpacks it when its signature is right. Then the user may load it. */
export async function fetchPackage(item: Package): Promise<void> {
  const { Prompt, Find } = words()
  if (isFetching(item.id)) return Toast.show(Prompt.DOWNLOADING)
  const { serverUrl } = publicServer(store.getState().user.currentUser)
  const archive = archiveOf(item)
  // Nothing runs yet: the work begins when `bring` is dispatched below.
  const bring = fetchFromCloud(item.id, async (onProgress, signal) => {
    // An archive that is already here is only unpacked again, so a tap on a fetched package leads
    // to the question about reloading without a download.
    if (!(await files.exists(archive)))
      await contentServer(serverUrl!).download(item.id, archive, onProgress, signal)
    try {
      await unpack(archive, item)
    } catch (error) {
      // If it stayed, the next try would find it, skip the download and fail in the same way.
      await files.remove(archive)
      throw error
    }
  })
  try {
    if (!(await store.dispatch(bring))) return
    GLOBAL.SimpleDialog?.set({
      text: Find.APPLET_DOWNLOADED_RELOAD,
      confirmText: Find.RELOAD,
      confirmAction: () => reloadBundle(item),
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  } catch (error) {
    tellFailure(Prompt.DOWNLOAD_FAILED, error, whyNotImported(error))
  }
}

/** Aside first: only what has been checked comes to where it is loaded from. */
async function unpack(archive: string, { name }: PackageName): Promise<void> {
  // A random name keeps two unpackings apart.
  const side = `${unfinishedFolder}/package-${crypto.randomUUID()}`
  try {
    await files.unzip(archive, side)
    // The name is the one from the list, so an archive that was signed under another name is
    // refused.
    await checkPackage(packageKey(), name, await contentOf(side))
    // The old folder goes first, so no file of an earlier unpacking remains among the new ones. By
    // now the new files have passed the check.
    await files.remove(folderOf({ name }))
    await files.move(side, folderOf({ name }))
  } finally {
    // After the move nothing is left here; this clears up when unzipping or the check has failed.
    await files.remove(side)
  }
}

async function contentOf(folder: string): Promise<Map<string, Blob>> {
  const entries = (await files.listDeep(folder)).filter(({ isDirectory }) => !isDirectory)
  // The 1 is for the slash: in the folder "b/Forest", of 8 characters, "b/Forest/index.html"
  // becomes "index.html". The signed label lists paths in this form.
  return new Map(
    await Promise.all(
      entries.map(async ({ path }) => [path.slice(folder.length + 1), await files.content(path)] as const),
    ),
  )
}

/** Starts the application anew: with a package that was fetched, or else with what it came with. */
export async function reloadBundle(fetched?: PackageName): Promise<void> {
  // Comes first, so that after a failure below the application starts with what it came with.
  await unloadScripts()
  if (fetched)
    try {
      // The files are read and checked anew, since what counts is what lies on the device now, not
      // what was there when it was unpacked.
      const content = await contentOf(folderOf(fetched))
      await loadScripts(fetched.name, await checkPackage(packageKey(), fetched.name, content))
    } catch (error) {
      console.warn(String(error))
      // Scripts that can't be loaded are removed, and the restart below follows all the same.
      await files.remove(folderOf(fetched))
    }
  location.reload()
}
