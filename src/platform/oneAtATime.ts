/** Runs what a tap begins. A second tap before that is done does nothing: no page shows soon enough that it is busy. */
export function oneAtATime(): (work: () => unknown) => Promise<void> {
  let isBusy = false
  return async (work) => {
    if (isBusy) return
    isBusy = true
    try {
      await work()
    } finally {
      isBusy = false
    }
  }
}
