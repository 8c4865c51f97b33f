import { Refusal } from './answers.mjs'

/**
 * Keeps accounts from filling the disk that everybody's data lie on. What is still coming counts, or many files at once would
 * slip through.
 * @param {number} limit bytes that each account may keep here
 * @param {(owner: string) => Promise<number>} kept how many they are now
 */
export function keepRoom(limit, kept) {
  /** @type {Map<string, number>} */
  const coming = new Map()
  const add = (/** @type {string} */ owner, /** @type {number} */ size) => {
    const sum = (coming.get(owner) ?? 0) + size
    if (sum > 0) coming.set(owner, sum)
    else coming.delete(owner)
  }

  const left = async (/** @type {string} */ owner) => limit - (await kept(owner)) - (coming.get(owner) ?? 0)
  const isFull = () => new Refusal(507, 'There is no room left for this account')

  return {
    /** Bytes that there is still room for. */
    left,

    /** Refuses what there is no room for, before it comes. */
    async expect(/** @type {string} */ owner, /** @type {number} */ size) {
      if (size > (await left(owner))) throw isFull()
    },

    /**
     * Takes what somebody sends, if there is room for it.
     * @template T
     * @param {string} owner
     * @param {import('./answers.mjs').Request} request
     * @param {() => Promise<T>} take
     */
    async takeIn(owner, request, take) {
      const size = Number(request.headers['content-length']) || 0
      // Of many at once, each counts as soon as it may come.
      if ((await kept(owner)) + (coming.get(owner) ?? 0) + size > limit) throw isFull()
      add(owner, size)
      try {
        return await take()
      } finally {
        add(owner, -size)
      }
    },
  }
}
