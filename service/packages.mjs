import { mkdir, readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { giveFile } from './answers.mjs'

/** The account in whose name they are published. */
const publisher = 'quorvi.packages'

/**
 * Newer scripts of the application that whoever runs the service has put into a folder. Devices look for their signature.
 * @param {string} folder
 */
export async function packageDesk(folder) {
  await mkdir(folder, { recursive: true })
  return {
    /** As the data items that the application looks for. */
    async lists() {
      const names = (await readdir(folder)).filter((name) => /^[\w.-]+\.bundle\.zip$/.test(name))
      return Promise.all(
        names.map(async (fileName) => {
          const { size, mtimeMs } = await stat(join(folder, fileName))
          const changed = Math.trunc(mtimeMs)
          return {
            ...{ id: fileName, fileName, type: 'PQB', userName: publisher, nickname: publisher },
            ...{ size, MD5: '', createTime: changed, lastModfiedTime: changed, thumbnail: null },
            ...{ serviceStatus: 'DOES_NOT_INVOLVE', dataItemServices: [], authorizeSetting: [] },
          }
        }),
      )
    },

    /** @param {unknown} _ @param {import('./service.mjs').Call} call */
    give: (_, { response, part }) => giveFile(response, join(folder, part)),
  }
}
