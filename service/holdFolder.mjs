import { createHash } from 'node:crypto'
import { realpathSync } from 'node:fs'
import { createServer } from 'node:net'

/**
 * Two services on one folder would each write what the other doesn't know. The system keeps a name for as long as we live,
 * also when we end by a crash. Answers how to let go.
 * @param {string} folder
 * @returns {Promise<() => void>}
 */
export function holdFolder(folder) {
  if (process.platform !== 'linux') return Promise.resolve(() => {})
  const name = createHash('sha256').update(realpathSync(folder)).digest('hex')
  const holder = createServer((caller) => caller.destroy())
  return new Promise((resolve, reject) => {
    holder.once('error', () =>
      reject(new Error(`Another Quorvi runs on ${folder}. End it first, or name another folder: DATA=…`)),
    )
    holder.listen(`\0quorvi-${name}`, () => resolve(() => void holder.close()))
    holder.unref()
  })
}
