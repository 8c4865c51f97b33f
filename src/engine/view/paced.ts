/**
 * Runs the work at once and then at most every `pause` milliseconds. The last call is never lost: it runs when the
 * pause is over.
 */
export function paced(work: () => void, pause: number): () => void {
  let last = Number.NEGATIVE_INFINITY
  let timer: ReturnType<typeof setTimeout> | undefined
  const run = () => {
    timer = undefined
    last = performance.now()
    work()
  }
  return () => {
    const wait = last + pause - performance.now()
    if (wait <= 0 && !timer) run()
    else timer ??= setTimeout(run, wait)
  }
}
