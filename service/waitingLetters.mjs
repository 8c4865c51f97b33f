/**
 * Bytes of letters that wait for somebody (`id`), by the id of who has sent them.
 * @typedef {{ id: string, from: Record<string, number> }} WaitingLetters
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<WaitingLetters>>>} WaitingRecords
 */

/** Less than so many bytes from one to another count for nothing: whoever has no room left still talks. */
const free = 2 ** 20

/** What of the letters that wait belongs to an account. @param {WaitingLetters[]} waiting @param {string} sender */
export const sentBy = (waiting, sender) => waiting.reduce((sum, { from }) => sum + (from[sender] ?? 0), 0)

/**
 * Keeps members from filling the disk with letters for people who are away.
 * @param {WaitingRecords} records
 * @param {Pick<ReturnType<typeof import('./keepRoom.mjs').keepRoom>, 'left'>} room
 */
export function waitingLetters(records, room) {
  /** What isn't in the records yet, by receiver and sender. @type {Map<string, Map<string, number>>} */
  const young = new Map()

  return {
    /** Whether there is room for a letter of this size. @param {string} sender @param {string[]} receivers @param {number} size */
    async take(sender, receivers, size) {
      for (const id of receivers) {
        const senders = young.get(id) ?? new Map()
        young.set(id, senders)
        const sum = (senders.get(sender) ?? 0) + size
        if (sum >= free && sum > (await room.left(sender))) return false
        senders.set(sender, sum < free ? sum : 0)
        if (sum < free) continue
        const from = records.get(id)?.from ?? {}
        await records.put({ id, from: { ...from, [sender]: (from[sender] ?? 0) + sum } })
      }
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
