/** Lets so many works run at a time; the others wait. @param {number} most */
export function inTurn(most) {
  let running = 0
  /** @type {(() => void)[]} */
  const waiting = []
  /** @template Answer @param {() => Promise<Answer>} work */
  return async (work) => {
    if (running >= most) await new Promise((free) => waiting.push(() => free(undefined)))
    else running++
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else running--
    }
  }
}
