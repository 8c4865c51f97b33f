import { buildSharedData } from '../host/build.mjs'
import { published } from '../host/samples.mjs'
import { openService } from './service.mjs'

/** Everybody may read a sample, and nobody here has brought it. */
async function samples() {
  const found = await published(null)
  return found.map(
    ({ mtimeMs, ...sample }) =>
      /** @type {import("./dataRecord.mjs").DataRecord} */ ({
        ...sample,
        ...{ type: 'WORKSPACE', MD5: '', createTime: mtimeMs, lastModfiedTime: mtimeMs },
        ...{ serviceStatus: 'UNPUBLISHED', dataItemServices: [], authorizeSetting: [] },
      }),
  )
}

/**
 * The service of a team before the application and its samples.
 * @param {string} folder
 * @param {import('node:http').RequestListener} application
 * @param {number} [room] bytes that each account may keep here
 */
export function forTeam(folder, application, room) {
  buildSharedData()
  return openService(folder, samples, application, process.env.PROXIES, room)
}
