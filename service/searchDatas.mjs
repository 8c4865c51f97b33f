import { listed, pageOf } from './pageOf.mjs'

/** @typedef {import('./dataRecord.mjs').DataRecord} DataRecord */

const names = new Intl.Collator(undefined, { numeric: true })
/** @type {(a: DataRecord, b: DataRecord) => number} */
const byTime = (a, b) => a.lastModfiedTime - b.lastModfiedTime
/** @type {Record<string, typeof byTime>} */
const orders = {
  FILENAME: (a, b) => names.compare(a.fileName, b.fileName),
  CREATETIME: (a, b) => a.createTime - b.createTime,
}

/**
 * The page of those that the query asks for. Owners can be named by their id and by their nickname.
 * @param {DataRecord[]} records
 * @param {URLSearchParams} query
 */
export function searchDatas(records, query) {
  const types = listed(query.get('types') ?? query.get('type'))
  const words = wordsOf(query.get('keywords')).map((word) => word.trim().toLowerCase())
  const [owner, fileName] = [query.get('userName'), query.get('fileName')]
  const found = records
    .filter(({ type }) => types.length === 0 || types.includes(type))
    .filter(({ userName, nickname }) => !owner || [userName, nickname].includes(owner))
    .filter((record) => !fileName || record.fileName === fileName)
    .filter(
      (record) => words.length === 0 || words.some((word) => record.fileName.toLowerCase().includes(word)),
    )
    .sort(orders[query.get('orderBy')?.toUpperCase() ?? ''] ?? byTime)
  return pageOf(query.get('orderType') === 'ASC' ? found : found.reverse(), query)
}

/** One text to look for, or a JSON list of them, of which one is enough. */
function wordsOf(/** @type {string | null} */ text) {
  try {
    /** @type {unknown} */
    const words = JSON.parse(text ?? '')
    if (Array.isArray(words)) return words.map(String)
  } catch {}
  return text ? [text] : []
}
