import { stat } from 'node:fs/promises'

/**
 * A file that whoever runs the service has put into a folder, as the data item that the application looks for. Nothing when
 * it isn't there.
 * @param {string} path
 * @param {{ id: string, fileName: string, type: string, userName: string }} about
 */
export async function publishedFile(path, about) {
  const file = await stat(path).catch(() => undefined)
  if (!file) return undefined
  const changed = Math.trunc(file.mtimeMs)
  return {
    ...{ ...about, nickname: about.userName, size: file.size, MD5: '', thumbnail: null },
    ...{ createTime: changed, lastModfiedTime: changed },
    ...{ serviceStatus: 'DOES_NOT_INVOLVE', dataItemServices: [], authorizeSetting: [] },
  }
}
