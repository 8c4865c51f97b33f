/**
 * Bytes of letters that wait for somebody (`id`), by the id of who has sent them.
 * @typedef {{ id: string, from: Record<string, number> }} WaitingLetters
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<WaitingLetters>>>} WaitingRecords
 */

/** Less than so many bytes from one to another count for nothing. */
const free = 2 ** 20

/** What of the letters that wait belongs to an account. @param {WaitingLetters[]} waiting @param {string} sender */
export const sentBy = (waiting, sender) => waiting.reduce((sum, { from }) => sum + (from[sender] ?? 0), 0)

/**
 * Keeps members from filling the disk with letters for people who are away. Files may have taken all of somebody's room:
 * letters go out all the same, or whoever draws with others would fall silent because one of them is on holiday.
 * @param {WaitingRecords} records
 * @param {number} limit bytes of letters from one account that may wait
 */
export function waitingLetters(records, limit) {
  /** What isn't in the records yet, by receiver and sender. @type {Map<string, Map<string, number>>} */
  const young = new Map()

  return {
    /** Whether there is room for a letter of this size. @param {string} sender @param {string[]} receivers @param {number} size */
    async take(sender, receivers, size) {
      const sums = receivers.map((id) => ({ id, sum: (young.get(id)?.get(sender) ?? 0) + size }))
      const grown = sums.filter(({ sum }) => sum >= free)
      const more = grown.reduce((all, { sum }) => all + sum, 0)
      if (more > 0 && sentBy(records.all(), sender) + more > limit) return false
      for (const { id, sum } of sums) {
        const senders = young.get(id) ?? new Map()
        young.set(id, senders.set(sender, sum < free ? sum : 0))
      }
      await Promise.all(
        grown.map(({ id, sum }) => {
          const from = records.get(id)?.from ?? {}
          return records.put({ id, from: { ...from, [sender]: (from[sender] ?? 0) + sum } })
        }),
      )
      return true
    },

    isKnown: (/** @type {string} */ receiver) => young.has(receiver) || Boolean(records.get(receiver)),

    /** Nothing waits for this one any more. On a full disk they count until the next time; reading goes on. */
    async forget(/** @type {string} */ receiver) {
      young.delete(receiver)
      if (records.get(receiver)) await records.remove(receiver).catch(() => {})
    },
  }
}
