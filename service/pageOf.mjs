/**
 * One page of a list, as lists are asked for.
 * @template Entry
 * @param {Entry[]} entries
 * @param {URLSearchParams} query
 */
export function pageOf(entries, query) {
  const whole = (/** @type {string} */ key) => Math.trunc(Number(query.get(key)))
  const pageSize = Math.min(100, Math.max(1, whole('pageSize') || 9))
  const currentPage = Math.max(1, whole('currentPage') || 1)
  return {
    total: entries.length,
    totalPage: Math.ceil(entries.length / pageSize),
    ...{ pageSize, currentPage },
    content: entries.slice((currentPage - 1) * pageSize, currentPage * pageSize),
  }
}

/** `[A,B]`, also with quotes. */
export const listed = (/** @type {string | null} */ text) =>
  (text ?? '')
    .replace(/[[\]\s"]/g, '')
    .split(',')
    .filter(Boolean)
