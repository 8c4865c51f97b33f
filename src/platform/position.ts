import { createListeners } from './listeners'
import { platform } from './platform'

export interface Fix {
  /** Degrees, WGS 84. */
  longitude: number
  latitude: number
  /** Metres above the ellipsoid. */
  altitude?: number
  /** Metres around the position within which the device lies, with 95 % confidence. */
  accuracy: number
  /** Degrees clockwise from north; only while moving. */
  heading?: number
  /** Metres for each second. */
  speed?: number
  /** Milliseconds since 1970. */
  time: number
}

/**
 * `denied`: the user or the browser forbids it. `unavailable`: no signal. `timeout`: none in time. `inexact`: there is one
 * that nobody should take without knowing how rough it is.
 */
export type PositionErrorCode = 'denied' | 'unavailable' | 'timeout' | 'inexact'

export class PositionError extends Error {
  override name = 'PositionError'
  constructor(
    readonly code: PositionErrorCode,
    message: string,
    /** Metres around an inexact position. */
    readonly accuracy?: number,
  ) {
    super(message)
  }
}

export interface Position {
  /** The position now, within `timeLimit` milliseconds. Rejects with a `PositionError`. */
  current(timeLimit?: number): Promise<Fix>
  /** Every new position until the answer is called. Only `denied` ends the watch by itself. */
  watch(listener: (fix: Fix) => void, onError: (error: PositionError) => void): () => void
}

/** A watch as one listener: to where the device is, and to why that isn't known. */
export const eitherTo =
  (...[listener, onError]: Parameters<Position['watch']>) =>
  (news: Fix | PositionError): void =>
    news instanceof PositionError ? onError(news) : listener(news)

const codes: PositionErrorCode[] = ['denied', 'unavailable', 'timeout']

/** So young, in ms, what a watch has heard is the position now. */
const young = 1000

/** A question that the browser never answers, in ms, keeps nobody from watching. */
const questionTimeLimit = 30_000

const watches = createListeners<Fix | PositionError>('the position')
let running: number | undefined
let questions = 0
let latest: { fix: Fix; at: number } | undefined

const tell = (reading: GeolocationPosition): Fix => {
  const fix = fixOf(reading)
  latest = { fix, at: performance.now() }
  watches.tell(fix)
  return fix
}

/** While a watch runs, browsers answer a question only once the device has moved: the watch makes way for it. */
function arrange(): void {
  if (running !== undefined) receiver().clearWatch(running)
  running = undefined
  if (watches.size === 0 || questions > 0) return
  const fail = (failure: GeolocationPositionError) => watches.tell(errorOf(failure))
  running = receiver().watchPosition(tell, fail, { enableHighAccuracy: true, maximumAge: 0 })
}

const ownReceiver: Position = {
  current(timeLimit = 10_000) {
    if (running !== undefined && latest && performance.now() - latest.at < young)
      return Promise.resolve(latest.fix)
    const answer = new Promise<Fix>((resolve, reject) => {
      questions++
      arrange()
      receiver().getCurrentPosition(
        // Who asks again in the same moment would wait until the device has moved.
        (reading) => setTimeout(() => resolve(tell(reading))),
        (failure) => reject(errorOf(failure)),
        { enableHighAccuracy: true, timeout: timeLimit, maximumAge: 0 },
      )
    })
    const given = new Promise((over) => setTimeout(over, questionTimeLimit))
    void Promise.race([answer.catch(() => {}), given]).then(() => {
      questions--
      if (questions === 0) arrange()
    })
    return answer
  },
  watch(listener, onError) {
    const end = watches.add(eitherTo(listener, onError))
    arrange()
    return () => {
      end()
      arrange()
    }
  },
}

let inUse = ownReceiver
const switches = createListeners('another receiver')

/** Where the device is, as the receiver in use says. */
export const position: Position = {
  current: (timeLimit) => inUse.current(timeLimit),
  watch(listener, onError) {
    let stop = inUse.watch(listener, onError)
    const end = switches.add(() => {
      stop()
      stop = inUse.watch(listener, onError)
    })
    return () => {
      end()
      stop()
    }
  },
}

/** Puts another receiver in the place of the device's own, or that one back. Watches go on with it. */
export function switchReceiver(receiver: Position = ownReceiver): void {
  inUse = receiver
  switches.tell()
}

/** Whether positions come without a question to the user. */
export async function isPositionAllowed(): Promise<boolean> {
  if (inUse !== ownReceiver) return true
  const permission = globalThis.navigator?.permissions?.query({ name: 'geolocation' })
  const state = (await permission?.catch(() => undefined))?.state
  // Apple's browser says "prompt" even after a yes, which holds until the page ends.
  const hasSaidYes = platform.os === 'ios' && latest !== undefined
  return state === 'granted' || (state === 'prompt' && hasSaidYes)
}

/** Browsers hide it from pages that came over plain http from elsewhere. */
function receiver(): Geolocation {
  if (!navigator.geolocation) throw new PositionError('unavailable', 'This browser gives no position')
  return navigator.geolocation
}

function fixOf({ coords, timestamp }: GeolocationPosition): Fix {
  return {
    longitude: coords.longitude,
    latitude: coords.latitude,
    altitude: coords.altitude ?? undefined,
    accuracy: coords.accuracy,
    // A device that stands still says NaN.
    heading: coords.heading === null || Number.isNaN(coords.heading) ? undefined : coords.heading,
    speed: coords.speed ?? undefined,
    time: timestamp,
  }
}

function errorOf({ code, message }: GeolocationPositionError): PositionError {
  return new PositionError(codes[code - 1] ?? 'unavailable', message)
}
