import { readFile, rm, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { titleOf } from '../dataRecord.mjs'
import { inTurn } from '../inTurn.mjs'
import { askAnalyst } from './askAnalyst.mjs'

/**
 * @typedef {import('../sharedData/analyses/types').PointSet} PointSet
 * @typedef {import('../sharedData/unpackData').SharedArchive & { item: import('../dataRecord.mjs').DataItem }} Shared
 */

/** An archive that takes longer to look through has nothing to analyse here, in ms. */
const timeLimit = 120_000
/** Whoever asks gets what is known by then, in ms; the rest is there the next time. */
const answerAfter = 8_000

/**
 * The datasets with points that the team shares, by their names for people.
 * @param {() => Shared[]} archives
 */
export function sharedPoints(archives) {
  /** By the id of their file, which never changes. @type {Map<string, Promise<PointSet[]>>} */
  const known = new Map()
  const inLine = inTurn(2)

  /** @param {Shared} shared @returns {Promise<PointSet[]>} */
  async function look({ item, ...shared }) {
    const { folder } = shared
    const list = join(folder, 'points.json')
    const side = `${folder}.points.new`
    try {
      // A crash may have cut it short.
      const kept = await readFile(list, 'utf8')
        .then(JSON.parse)
        .catch(() => undefined)
      /** @type {PointSet[]} */
      const sets = kept ?? (await inLine(() => askAnalyst('pointSets', [{ ...shared, side }], { timeLimit })))
      if (!kept) await writeFile(list, JSON.stringify(sets), { mode: 0o600 })
      // A backup may have come back to another place.
      return sets.map((set) => ({ ...set, path: join(folder, basename(set.path)) }))
    } catch (error) {
      console.warn(`Nothing in ${item.fileName} can be analysed: ${/** @type {Error} */ (error).message}`)
      await rm(side, { recursive: true, force: true })
      return []
    }
  }

  /** `sets` knows more names than people are told. */
  return async function find() {
    /** @type {{ item: import('../dataRecord.mjs').DataItem, sets: PointSet[] }[]} */
    const found = []
    // Small files don't wait for large ones.
    const all = archives().sort((a, b) => a.item.size - b.item.size)
    const looks = all.map(async (shared) => {
      const looked = known.get(shared.item.id) ?? look(shared)
      known.set(shared.item.id, looked)
      found.push({ item: shared.item, sets: await looked })
    })
    /** @type {NodeJS.Timeout | undefined} */
    let end
    await Promise.race([Promise.all(looks), new Promise((late) => (end = setTimeout(late, answerAfter)))])
    clearTimeout(end)

    /** @type {string[]} */
    const names = []
    /** @type {Map<string, PointSet>} */
    const sets = new Map()
    for (const { item, sets: own } of found.sort((a, b) => a.item.createTime - b.item.createTime))
      for (const set of own) {
        const plain = `${set.dataset} (${titleOf(item.fileName)})`
        // Somebody may share a file again. What was chosen before keeps its name.
        const dated = `${plain}, ${new Date(item.createTime).toLocaleString('sv')}`
        const name = sets.has(plain) ? dated : plain
        names.push(name)
        sets.set(name, set).set(dated, set)
      }
    return { names, sets }
  }
}
