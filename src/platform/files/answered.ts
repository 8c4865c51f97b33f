import { FileError } from './FileError'

/** So many seconds a browser may take for one call. Those in which the device sleeps don't count. */
const secondsToAnswer = 20

/** Fails when the browser never answers: whoever writes next waits for this call, and would wait for ever. */
export function answered<T>(path: string, call: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    let waited = 0
    const clock = setInterval(() => {
      waited++
      if (waited === secondsToAnswer)
        reject(new FileError('no-answer', `${path}: the browser doesn't answer`))
    }, 1000)
    call.then(resolve, reject).finally(() => clearInterval(clock))
  })
}
