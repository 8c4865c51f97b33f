/*
 * Finds, downloads, checks and unpacks recognition models. A published archive goes to the cache
 * first, and only when its digest matches is it unpacked into the folder that modelPaths names.
 * Success means that hasModel finds both files there. Failures are shown to the user here and come
 * back as false, so callers needn't report them.
 */
import { ConstPath } from '@/constants/ConstPath'
import { modelDownloads } from '@/constants/modelDownloads'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { deleteDownloadFile, downloadFile, store } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { publishedFiles } from '@/utils/publishedFiles'
import { showOutcome, tellFailure, whyNotKept } from '@/utils/whyFailed'

/** Where a downloaded model lies: both files bear its name. */
export function modelPaths(name: string) {
  const folder = `${ConstPath.Common_AIClassifyModel}${name}`
  return { folder, ModelPath: `${folder}/${name}.tflite`, LabelPath: `${folder}/${name}.txt` }
}

/**
 * Both files are needed: without its labels a model doesn't count as present.
 */
export async function hasModel(name: string): Promise<boolean> {
  const { ModelPath, LabelPath } = modelPaths(name)
  return (await FileTools.fileIsExist(ModelPath)) && FileTools.fileIsExist(LabelPath)
}

/**
 * A model without a known digest isn't offered, since fetchModel would have nothing to compare its
 * archive with.
 */
export const isModelOffered = (name: string): boolean =>
  modelDownloads.service !== '' && modelDownloads.digests[name] !== undefined

/** Fetches a model of the edition. Nothing of it stays when it isn't exactly the one that was meant. */
export async function fetchModel(key: string, name: string): Promise<boolean> {
  const { service, publisher, digests } = modelDownloads
  const { Prompt, Application } = words()
  const archive = `${ConstPath.CachePath}${name}.zip`
  const { folder } = modelPaths(name)
  try {
    const [found] = await publishedFiles(service, publisher, [`${name}.zip`])
    if (!found) throw new Error(`${publisher} has published no ${name}.zip`)
    await store.dispatch(
      downloadFile({
        ...{ key, fromUrl: found.url, toFile: archive },
        ...{ fileName: name, background: true, progressDivider: 1 },
      }),
    )
  } catch (error) {
    tellFailure(Prompt.NETWORK_ERROR, error, whyNotKept(error))
    await clearUp()
    return false
  }
  try {
    // Compared before unpacking, so the contents of a different file never reach the model folder.
    if ((await digestOf(archive)) !== digests[name]) throw new Error(`${name}.zip is another file`)
    if (!(await FileTools.unZipFile(archive, folder))) throw new Error(`${name}.zip is damaged`)
    if (await hasModel(name)) return true
    // The archive was unpacked but lacks one of the two files under the expected name. The folder
    // goes, so that no half model takes up space.
    await FileTools.deleteFile(folder)
    throw new Error(`${name}.zip holds no model`)
  } catch (error) {
    console.warn(`The model is of no use: ${error}`)
    showOutcome('', whyNotKept(error) || Application.MODEL_DAMAGED)
    return false
  } finally {
    await clearUp()
  }

  // Runs after success too. ModelSettings takes a store entry with this key for a running
  // download, so a leftover one would keep the row at its percentage.
  async function clearUp() {
    await FileTools.deleteFile(archive)
    await store.dispatch(deleteDownloadFile({ id: key }))
  }
}

async function digestOf(path: string): Promise<string> {
  const content = await (await files.content(path)).arrayBuffer()
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', content))
  // Two lower-case digits for each byte: 10 becomes "0a". Without the padding it would be "a", and
  // the text could not match a digest of 64 characters.
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('')
}
