interface AskingSensors {
  /** iPhones tell nothing before they were asked in a tap. */
  requestPermission?(): Promise<string>
}

/** Ms for a first report: a sensor that is there sends many of them in a second. */
const timeLimit = 1000

/** Whether the device may know how it is held, as far as it tells without a question to the user. */
export async function hasMotionSensors(): Promise<boolean> {
  if (!('DeviceOrientationEvent' in globalThis)) return false
  if ((DeviceOrientationEvent as unknown as AskingSensors).requestPermission) return true
  return hearsMotion()
}

let question: Promise<boolean> | undefined

/**
 * Whether the device may tell how it is held. iPhones ask their user in the tap itself or not at all, so call it there before
 * anything that takes time; they remember the answer for whoever calls later. Rejects where nobody was asked.
 */
export function isMotionAllowed(): Promise<boolean> {
  question ??= ask().finally(() => {
    question = undefined
  })
  return question
}

async function ask(): Promise<boolean> {
  const { DeviceOrientationEvent: sensors } = globalThis as { DeviceOrientationEvent?: AskingSensors }
  return (await sensors?.requestPermission?.()) !== 'denied'
}

/** Whether the device tells how it is held. One without sensors says so, or nothing at all. */
export function hearsMotion(): Promise<boolean> {
  return new Promise((resolve) => {
    const hear = ({ beta }: DeviceOrientationEvent) => end(beta !== null)
    const timer = setTimeout(() => end(false), timeLimit)
    const end = (isThere: boolean) => {
      clearTimeout(timer)
      removeEventListener('deviceorientation', hear)
      resolve(isThere)
    }
    addEventListener('deviceorientation', hear)
  })
}
