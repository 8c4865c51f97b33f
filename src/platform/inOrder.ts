/** Does so many pieces of work, several at a time, and answers them one after another. */
export async function* inOrder<T>(
  count: number,
  atOnce: number,
  work: (place: number) => Promise<T>,
): AsyncGenerator<T, void, void> {
  const begun: Promise<T>[] = []
  for (let next = 0; next < count || begun.length > 0; ) {
    while (begun.length < atOnce && next < count) {
      const piece = work(next++)
      // Whoever waits for it hears of its failure, unless one before it has ended everything.
      piece.catch(() => {})
      begun.push(piece)
    }
    yield await begun.shift()!
  }
}
