import { createHash, sign } from 'node:crypto'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { BlobWriter, Uint8ArrayReader, ZipWriter } from '@zip.js/zip.js'
import { builtFolder, home } from './home.mjs'
import { keyIn, ownKeyFile, publicHalf } from './packageKey.mjs'

// node host/packScripts.mjs MODULE BUILD packs the built application as newer scripts for devices that have this version,
// signed with this machine's key, or with one in a file that is named first. Where there is none yet, it makes one.

const versionFile = join(home, 'package.json')

/**
 * @param {string} name as in "Forest_00000100_5"
 * @param {Map<string, Uint8Array>} scripts by their path
 * @param {string} key the secret half, as PEM
 */
export async function packScripts(name, scripts, key) {
  const files = Object.fromEntries(
    [...scripts].map(([path, content]) => [path, createHash('sha256').update(content).digest('base64')]),
  )
  const label = Buffer.from(JSON.stringify({ name, files }))
  const signature = sign('sha256', label, { key, dsaEncoding: 'ieee-p1363' })
  const archive = new ZipWriter(new BlobWriter('application/zip'))
  for (const [path, content] of [...scripts, ['package.json', label], ['package.sig', signature]])
    await archive.add(/** @type {string} */ (path), new Uint8ArrayReader(/** @type {Uint8Array} */ (content)))
  return archive.close()
}

/** Of the scripts in this folder, as devices count it: "00010203" for 1.2.3. */
export function bundleVersion() {
  /** @type {{ version: string }} */
  const { version } = JSON.parse(readFileSync(versionFile, 'utf8'))
  const code = version.split('.').reduce((number, part) => number * 100 + Number.parseInt(part, 10), 0)
  return String(code).padStart(8, '0')
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const words = process.argv.slice(2)
  const [keyFile = '', module, build = ''] = words.length === 2 ? [ownKeyFile, ...words] : words
  // A team's server offers no files with other names.
  if (!/^[a-z\d][\w.-]*$/i.test(module ?? '') || !/^\d+$/.test(build)) {
    console.error(
      'node host/packScripts.mjs MODULE BUILD, as in: Forest 5. MODULE has no spaces or accents. Before them a file with another key.',
    )
    process.exit(1)
  }
  const key = keyIn(keyFile)
  const setting = `QUORVI_PACKAGE_KEY=${publicHalf(key)}`
  const page = join(builtFolder, 'index.html')
  const fault = whyNotPacked(page, publicHalf(key))
  if (fault) {
    console.error(`${fault}. Build it, then pack it:\n${setting} npm run build`)
    process.exit(1)
  }
  const assets = readdirSync(join(builtFolder, 'assets')).map((name) => join(builtFolder, 'assets', name))
  const paths = [page, ...assets]
  const scripts = new Map(
    paths.map((path) => [relative(builtFolder, path).replaceAll(sep, '/'), readFileSync(path)]),
  )
  const name = `${module}_${bundleVersion()}_${build}`
  const archive = Buffer.from(await (await packScripts(name, scripts, key)).arrayBuffer())
  for (const kind of ['android', 'ios']) writeFileSync(`${name}.${kind}.bundle.zip`, archive)
  console.log(
    `${name}.android.bundle.zip and ${name}.ios.bundle.zip: they go into the folder “packages” of the team.`,
  )
  console.log(`Only an application that was built with ${setting} takes them.`)
}

/** Whoever loads scripts without the key, or of another version, has no way back from them, nor to newer ones. */
function whyNotPacked(/** @type {string} */ page, /** @type {string} */ key) {
  const built = statSync(page, { throwIfNoEntry: false })
  if (!built) return 'There is no build yet'
  if (built.mtimeMs < statSync(versionFile).mtimeMs) return 'This build is older than package.json'
  return readFileSync(page, 'utf8').includes(key) ? undefined : "This build doesn't know the key"
}
