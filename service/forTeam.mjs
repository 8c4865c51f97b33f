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

/** What a setting says in gigabytes. */
function bytesIn(/** @type {string} */ setting, /** @type {string} */ usual) {
  const said = process.env[setting] || usual
  if (!(Number(said) > 0)) throw new Error(`${setting}=${said} is no number of gigabytes, such as ${usual}.`)
  return Number(said) * 2 ** 30
}

/**
 * The service of a team before the application and its samples.
 * @param {string} folder
 * @param {import('node:http').RequestListener} application
 * @param {number} [room] bytes that each account may keep here
 */
export async function forTeam(folder, application, room = Infinity) {
  const most = { room, file: bytesIn('LARGEST_FILE', '2'), chatFile: bytesIn('LARGEST_CHAT_FILE', '1') }
  buildSharedData()
  return openService(folder, samples, application, most, process.env.PROXIES)
}
