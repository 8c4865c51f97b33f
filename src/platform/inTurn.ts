/** No tap waits longer for the work of a button, in milliseconds: that may hang, or be asking the user something. */
const pressTimeLimit = 10_000
/** The same for a drag: it may be meant to move the map, which must not stand still for long. */
const dragTimeLimit = 3_000

let taps: Promise<unknown> = Promise.resolve()
let presses: Promise<unknown> = Promise.resolve()
let count = 0

function touch(work: () => unknown, turn: Promise<unknown>): Promise<void> {
  count++
  const done = turn.then(async () => void (await work()))
  taps = Promise.allSettled([taps, done])
  return done
}

/**
 * Fingers are quicker than a busy device. So a tap or a drag on the map waits until the tool that was chosen before it is
 * ready, and a tool's button until the touches before it have reached the tool. Don't press within the work of a press.
 */
export const inTurn = {
  press<Result>(work: () => Result | Promise<Result>): Promise<Result> {
    const done = taps.then(work)
    const late = taps.then(() => new Promise((resolve) => setTimeout(resolve, pressTimeLimit)))
    presses = Promise.allSettled([presses, Promise.race([done, late])])
    return done
  },

  tap: (work: () => unknown) => touch(work, Promise.all([taps, presses])),

  drag: (work: () => unknown) =>
    touch(
      work,
      Promise.race([
        Promise.all([taps, presses]),
        new Promise((resolve) => setTimeout(resolve, dragTimeLimit)),
      ]),
    ),

  /** How often the map has been touched. */
  get taps(): number {
    return count
  },
}
