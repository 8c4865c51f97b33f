import { randomBytes } from 'node:crypto'
import { mkdir, readdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'

const day = 24 * 3_600_000

/** @param {string} folder @param {string} start */
const namedIn = async (folder, start) =>
  (await readdir(folder).catch(() => [])).filter((name) => name.startsWith(start))

/** Bytes that an account has in such a folder, without those still coming. @param {string} folder @param {string} owner */
export async function sizeOfOwn(folder, owner) {
  const names = (await namedIn(folder, owner)).filter((name) => !name.endsWith('.new'))
  const own = names.map((name) => stat(join(folder, name)))
  const sizes = await Promise.all(own.map((file) => file.then(({ size }) => size).catch(() => 0)))
  return sizes.reduce((sum, size) => sum + size, 0)
}

/**
 * A folder whose files go when they are so many days old. Whoever knows the name of one may have it, so nobody can guess
 * names. They begin with the id of the account that the file counts for.
 * @param {string} folder
 * @param {number} days
 */
export async function agingFolder(folder, days) {
  const isOld = (/** @type {import('node:fs').Stats} */ { mtimeMs }) => Date.now() - mtimeMs > days * day
  async function clear(isStart = false) {
    for (const name of await readdir(folder).catch(() => [])) {
      // An upload may just have ended, and its file have got its name.
      const file = await stat(join(folder, name)).catch(() => undefined)
      const isLeftByCrash = isStart && name.endsWith('.new')
      if (file?.isFile() && (isOld(file) || isLeftByCrash)) await rm(join(folder, name), { force: true })
    }
  }
  await mkdir(folder, { recursive: true, mode: 0o700 })
  await clear(true)
  setInterval(clear, day).unref()

  return {
    newName: (/** @type {string} */ owner) => owner + randomBytes(16).toString('hex').slice(owner.length),
    named: (/** @type {string} */ start) => namedIn(folder, start),
    pathOf: (/** @type {string} */ name) => join(folder, name),
    async isThere(/** @type {string} */ name) {
      const file = await stat(join(folder, name)).catch(() => undefined)
      return file !== undefined && !isOld(file)
    },
  }
}
