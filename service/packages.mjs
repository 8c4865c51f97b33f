import { mkdir, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { publishers } from '../src/constants/publishers.js'
import { giveFile } from './answers.mjs'
import { publishedFile } from './publishedFile.mjs'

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
      const about = { type: 'PQB', userName: publishers.packages }
      const found = names.map((fileName) =>
        publishedFile(join(folder, fileName), { id: fileName, fileName, ...about }),
      )
      return (await Promise.all(found)).filter((file) => file !== undefined)
    },

    /** @param {unknown} _ @param {import('./service.mjs').Call} call */
    give: (_, { response, part }) => giveFile(response, join(folder, part)),
  }
}
