/** Runs what it is given one after another, whether or not the former has failed. Empty work waits for all before it. */
export function createQueue(): <Answer>(work: () => Answer | Promise<Answer>) => Promise<Answer> {
  let last: Promise<unknown> = Promise.resolve()
  return (work) => {
    const done = last.then(work)
    last = done.catch(() => {})
    return done
  }
}
