/** Readings of one thing that may overtake each other: the newest holds, and none that ends while nobody looks. */
export function newestReading() {
  let newest = 0
  let isOpen = false
  return {
    /** What it answers closes again. */
    open() {
      isOpen = true
      return () => {
        isOpen = false
      }
    },
    /** Answers what was read, also to whoever goes on with it when nobody looks any more. Nothing when it failed. */
    async begin<Answer>(
      read: () => Promise<Answer>,
      take: (answer: Answer) => void,
      tell: (error: unknown) => void,
    ): Promise<Answer | undefined> {
      const mine = ++newest
      const isWanted = () => isOpen && mine === newest
      try {
        const answer = await read()
        if (isWanted()) take(answer)
        return answer
      } catch (error) {
        if (isWanted()) tell(error)
        return undefined
      }
    },
  }
}
