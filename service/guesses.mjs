/** Slows down whoever guesses. After so many failures that cost nothing, waits double up to a quarter of an hour. */
export function countGuesses(free = 4) {
  /** @type {Map<string, { failures: number, until: number }>} */
  const guesses = new Map()
  return {
    /** Whether this one may try again. The try counts as failed until it is forgiven, so many at once don't slip through. */
    mayTry(/** @type {string} */ who) {
      const { failures, until } = guesses.get(who) ?? { failures: 0, until: 0 }
      if (Date.now() < until) return false
      const seconds = failures < free ? 0 : Math.min(900, 2 ** (failures - free + 1))
      guesses.delete(who)
      guesses.set(who, { failures: failures + 1, until: Date.now() + seconds * 1000 })
      if (guesses.size > 10_000) guesses.delete([...guesses.keys()][0] ?? '')
      return true
    },
    forgive: (/** @type {string} */ who) => guesses.delete(who),
  }
}
