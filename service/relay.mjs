import { rename } from 'node:fs/promises'
import { agingFolder } from './agingFolder.mjs'
import { giveFile, say } from './answers.mjs'
import { takeFile } from './takeFile.mjs'

/**
 * Files on their way from one talk to its other members, who have 30 days to fetch them.
 * @param {string} folder
 * @param {ReturnType<typeof import('./keepRoom.mjs').keepRoom>} room
 * @param {number} limit bytes of one file
 */
export async function relayDesk(folder, room, limit) {
  const files = await agingFolder(folder, 30)

  /** @param {import('./accounts.mjs').Account} me @param {import('./service.mjs').Call} call */
  return async (me, { request, response }) => {
    if (request.method === 'POST') {
      const queueName = files.newName(me.id)
      const path = files.pathOf(queueName)
      await room.takeIn(me.id, request, () => takeFile(request, `${path}.new`, limit))
      await rename(`${path}.new`, path)
      return say(response, { queueName })
    }
    const [, name = ''] = /^\/online\/relay\/([0-9a-f]{32})$/.exec(request.url ?? '') ?? []
    if (!name || !(await files.isThere(name))) return say(response, { succeed: false }, 404)
    return giveFile(response, files.pathOf(name), { 'Content-Disposition': 'attachment' })
  }
}
