import { Refusal } from './answers.mjs'

/**
 * Keeps accounts from filling the disk that everybody's data lie on. What is still coming counts, or many files at once would
 * slip through.
 * @param {number} limit bytes that each account may keep here
 * @param {((owner: string) => number | Promise<number>)[]} keepers each says how many bytes it keeps of an account
 */
export function keepRoom(limit, keepers) {
  /** @type {Map<string, number>} */
  const coming = new Map()
  const add = (/** @type {string} */ owner, /** @type {number} */ size) => {
    const sum = (coming.get(owner) ?? 0) + size
    if (sum > 0) coming.set(owner, sum)
    else coming.delete(owner)
  }

  /**
   * Takes what somebody sends, if there is room for it.
   * @template T
   * @param {string} owner
   * @param {import('./answers.mjs').Request} request
   * @param {() => Promise<T>} take
   */
  return async (owner, request, take) => {
    const size = Number(request.headers['content-length']) || 0
    const kept = await Promise.all(keepers.map((keeper) => keeper(owner)))
    const all = kept.reduce((sum, each) => sum + each, (coming.get(owner) ?? 0) + size)
    if (all > limit) throw new Refusal(507, 'There is no room left for this account')
    add(owner, size)
    try {
      return await take()
    } finally {
      add(owner, -size)
    }
  }
}
