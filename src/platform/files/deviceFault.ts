import { createListeners } from '../listeners'
import { fileErrorCode } from './FileError'

/** The device has no room left, or its files don't answer. */
export type DeviceFault = 'full' | 'silent'

const listeners = createListeners<DeviceFault>('faults of the device')
const pause = 5000
let lastTold = Number.NEGATIVE_INFINITY

/** Tells when the device itself kept something from being written, whoever wrote it; once for writes that fail together. */
export const onDeviceFault = listeners.add

/** For whoever sees a write fail: the user hears of it when the device is the reason. */
export function tellDeviceFault(error: unknown): void {
  const fault = faultOf(error)
  if (!fault || Date.now() - lastTold < pause) return
  lastTold = Date.now()
  listeners.tell(fault)
}

function faultOf(error: unknown): DeviceFault | undefined {
  if (fileErrorCode(error) === 'no-answer') return 'silent'
  return isFull(error) ? 'full' : undefined
}

/** Whether a failure means that the device has no room left, whoever met it. */
export const isFull = (error: unknown): boolean =>
  fileErrorCode(error) === 'no-room' ||
  (error instanceof Error && ['NoRoom', 'QuotaExceededError'].includes(error.name))
