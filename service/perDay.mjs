/** Gives each sender so much a day. @param {number} most */
export function perDay(most) {
  /** @type {Map<string, number>} */
  const taken = new Map()
  setInterval(() => taken.clear(), 24 * 3_600_000).unref()
  return {
    /** Whether there was so much left for this one. */
    take(/** @type {string} */ who, amount = 1) {
      const sum = (taken.get(who) ?? 0) + amount
      if (sum > most) return false
      taken.set(who, sum)
      return true
    },
  }
}
