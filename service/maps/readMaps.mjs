import { openAsBlob } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setImmediate as othersFirst } from 'node:timers/promises'
import { BlobReader, ZipReader } from '@zip.js/zip.js'
import { XMLParser } from 'fast-xml-parser'
import { isDatasource } from '../isDatasource.mjs'

/**
 * A map that somebody has brought in a workspace. `bounds`: left, bottom, right and top in degrees. `picture` is the media
 * type of its picture, where there is one, and `size` its bytes.
 * @typedef {{ name: string, bounds?: number[], picture?: string, size?: number }} BroughtMap
 */

const mostMaps = 200
/** Letters. All names stay in memory, so a map with a longer one is left out. */
const longestName = 200
/** Among which maps are looked for. */
const mostEntries = 10_000
const MB = 2 ** 20
/** Bytes that are read out of an archive, of all pictures or workspaces together: packed, they can look small. */
const mostContent = 50 * MB
/** What a picture really is, whatever its name says: text that a browser would run is none. */
const pictures = [
  { type: 'image/png', begins: /^\x89PNG/ },
  { type: 'image/jpeg', begins: /^\xff\xd8\xff/ },
  { type: 'image/webp', begins: /^RIFF.{4}WEBP/s },
]

/**
 * The maps in an archive. The application puts `published/maps.json` into it, a list of {`name`, `image` (its path in the
 * archive), `bounds`}, and their pictures go into `folder`, named by their place in the list. Without it, workspaces tell the
 * names of their maps, and a datasource is one map, also without an archive around it. Only these entries are unpacked,
 * however large the archive is.
 * @param {string} archive
 * @param {string} folder
 * @param {string} title names the map of a datasource
 * @returns {Promise<BroughtMap[]>}
 */
export async function readMaps(archive, folder, title) {
  if (await isDatasource(archive)) return [{ name: title }]
  const reader = new ZipReader(new BlobReader(await openAsBlob(archive)), { useWebWorkers: false })
  /** @type {Map<string, import('@zip.js/zip.js').FileEntry>} */
  const entries = new Map()
  try {
    let seen = 0
    for await (const entry of reader.getEntriesGenerator()) {
      // An archive can have millions.
      if (++seen % 1000 === 0) await othersFirst()
      if (entry.directory || entries.size === mostEntries) continue
      if (/(^|\/)published\/|\.(ovwu|oxwu|ovw|oxw|pqb)$/i.test(entry.filename))
        entries.set(entry.filename, entry)
    }
    const list = [...entries.keys()].find((name) => /(^|\/)published\/maps\.json$/.test(name))
    if (list) return await keepPictures(list, entries, folder)
    const workspaces = [...entries].filter(([name]) => /\.(ovwu|oxwu|ovw|oxw)$/i.test(name))
    /** @type {BroughtMap[]} */
    const maps = []
    let left = mostContent
    for (const [, entry] of workspaces) {
      const workspace = await contentOf(entry, left)
      left -= workspace.length
      addMaps(maps, String(workspace))
    }
    return workspaces.length > 0 ? maps : entries.size > 0 ? [{ name: title }] : []
  } catch (error) {
    console.warn(`No maps can be read from a file: ${/** @type {Error} */ (error).message}`)
    return []
  } finally {
    await reader.close().catch(() => {})
  }
}

/**
 * @param {string} list
 * @param {Map<string, import('@zip.js/zip.js').FileEntry>} entries
 * @param {string} folder
 */
async function keepPictures(list, entries, folder) {
  const entry = /** @type {import('@zip.js/zip.js').FileEntry} */ (entries.get(list))
  /** @type {any[]} */
  const told = JSON.parse(String(await contentOf(entry, MB)))
  await mkdir(folder, { recursive: true, mode: 0o700 })
  /** @type {BroughtMap[]} */
  const maps = []
  let left = mostContent
  for (const { name, image, bounds } of told.slice(0, mostMaps)) {
    if (String(name).length > longestName) continue
    // The archive may have a folder of its own around everything.
    const found = entries.get(image) ?? entries.get(list.replace(/published\/maps\.json$/, image))
    const content = found && left > 0 ? await contentOf(found, left).catch(() => undefined) : undefined
    // After one that is damaged or too large, the other maps get none.
    left = found && !content ? 0 : left - (content?.length ?? 0)
    const start = content?.toString('latin1', 0, 12) ?? ''
    const picture = pictures.find(({ begins }) => begins.test(start))?.type
    if (content && picture) await writeFile(join(folder, String(maps.length)), content)
    const isPlaced = Array.isArray(bounds) && bounds.length === 4 && bounds.every(Number.isFinite)
    const size = picture ? content?.length : undefined
    maps.push({ name: String(name), picture, size, bounds: isPlaced ? bounds : undefined })
  }
  return maps
}

/** @param {BroughtMap[]} maps @param {string} workspace */
function addMaps(maps, workspace) {
  const parser = new XMLParser({
    ignoreAttributes: false,
    attributeNamePrefix: '',
    parseAttributeValue: false,
  })
  for (const [, tag] of workspace.matchAll(/<entry>\s*(<map name="[^"]*")/g)) {
    if (maps.length === mostMaps) return
    if (tag && tag.length <= longestName) maps.push({ name: String(parser.parse(`${tag}/>`).map.name) })
  }
}

/** @param {import('@zip.js/zip.js').FileEntry} entry @param {number} limit bytes, whatever the archive says */
async function contentOf(entry, limit) {
  /** @type {Uint8Array[]} */
  const parts = []
  let length = 0
  const target = new WritableStream({
    write(/** @type {Uint8Array} */ part) {
      length += part.length
      if (length > limit) throw new Error(`${entry.filename} is too large`)
      parts.push(part)
    },
  })
  await entry.getData(target, { useWebWorkers: false, checkCrc32: true })
  return Buffer.concat(parts)
}
