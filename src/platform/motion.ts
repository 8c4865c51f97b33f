interface AskingSensors {
  /** iPhones tell nothing before they were asked in a tap. */
  requestPermission?(): Promise<string>
}

/** A sensor that is there reports many times a second; in ms. */
const patience = 1000

/** Whether the device knows how it is held. One without sensors says so, or nothing at all. */
export async function hasMotionSensors(): Promise<boolean> {
  if (!('DeviceOrientationEvent' in globalThis)) return false
  if ((DeviceOrientationEvent as unknown as AskingSensors).requestPermission) return true
  return new Promise((resolve) => {
    const hear = ({ beta }: DeviceOrientationEvent) => end(beta !== null)
    const timer = setTimeout(() => end(false), patience)
    const end = (isThere: boolean) => {
      clearTimeout(timer)
      removeEventListener('deviceorientation', hear)
      resolve(isThere)
    }
    addEventListener('deviceorientation', hear)
  })
}
