import { createReadStream } from 'node:fs'
import { rename } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'
import { agingFolder } from './agingFolder.mjs'
import { say } from './answers.mjs'
import { takeFile } from './takeFile.mjs'

/**
 * Files on their way from one talk to its other members, who have 30 days to fetch them.
 * @param {string} folder
 * @param {ReturnType<typeof import('./keepRoom.mjs').keepRoom>} room
 */
export async function relayDesk(folder, room, limit = 2 ** 30) {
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
    const file = name && (await files.find(name))
    if (!file) return say(response, { succeed: false }, 404)
    response.writeHead(200, {
      'Content-Type': 'application/octet-stream',
      'Content-Length': file.size,
      'Content-Disposition': 'attachment',
      'Content-Security-Policy': 'sandbox',
    })
    return pipeline(createReadStream(files.pathOf(name)), response).catch(() => {})
  }
}
