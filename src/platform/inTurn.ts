/** No tap waits longer for the work of a button, in milliseconds: that may hang, or be asking the user something. */
const patience = 10_000

let taps: Promise<unknown> = Promise.resolve()
let presses: Promise<unknown> = Promise.resolve()
let count = 0

/**
 * Fingers are quicker than a busy device. So a tap on the map waits until the tool that was chosen before it is ready,
 * and a tool's button until the taps before it have reached the tool. Don't press within the work of a press.
 */
export const inTurn = {
  press<Result>(work: () => Result | Promise<Result>): Promise<Result> {
    const done = taps.then(work)
    const late = taps.then(() => new Promise((resolve) => setTimeout(resolve, patience)))
    presses = Promise.allSettled([presses, Promise.race([done, late])])
    return done
  },

  tap(work: () => unknown): Promise<void> {
    count++
    const done = Promise.all([taps, presses]).then(async () => void (await work()))
    taps = done.catch(() => {})
    return done
  },

  /** How often the map has been tapped. */
  get taps(): number {
    return count
  },
}
