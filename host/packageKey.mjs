import { createPrivateKey, createPublicKey, generateKeyPairSync } from 'node:crypto'
import { linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'

/** The secret with which this machine signs newer scripts. It outlives every build and checkout. */
export const ownKeyFile = join(
  process.env.XDG_CONFIG_HOME || join(homedir(), '.config'),
  'quorvi',
  'packages.pem',
)

/** The half that everybody may know. @param {string} key */
export const publicHalf = (key) =>
  createPublicKey(createPrivateKey(key)).export({ type: 'spki', format: 'der' }).toString('base64')

export const newKey = () =>
  generateKeyPairSync('ec', { namedCurve: 'P-256' })
    .privateKey.export({ type: 'pkcs8', format: 'pem' })
    .toString()

/** The key in a file, which is made the first time. */
export function keyIn(/** @type {string} */ file) {
  const written = `${file}.${process.pid}`
  try {
    return readFileSync(file, 'utf8')
  } catch (error) {
    if (/** @type {NodeJS.ErrnoException} */ (error).code !== 'ENOENT') throw error
  }
  mkdirSync(dirname(file), { recursive: true, mode: 0o700 })
  try {
    // Of two first builds at once, both get the key of the one that is first, and all of it.
    writeFileSync(written, newKey(), { mode: 0o600 })
    linkSync(written, file)
  } catch (error) {
    if (/** @type {NodeJS.ErrnoException} */ (error).code !== 'EEXIST') throw error
  } finally {
    rmSync(written, { force: true })
  }
  return readFileSync(file, 'utf8')
}

/** Whose newer scripts a build takes: `QUORVI_PACKAGE_KEY`, else this machine's. Without any it takes none. */
export function packageKey() {
  const { QUORVI_PACKAGE_KEY: named } = process.env
  if (named !== undefined) return named
  try {
    return publicHalf(keyIn(ownKeyFile))
  } catch (error) {
    const { message } = /** @type {Error} */ (error)
    console.warn(`This build takes no newer scripts, for want of a key in ${ownKeyFile}: ${message}`)
    return ''
  }
}
