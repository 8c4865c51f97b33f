import { fileErrorCode } from './FileError'

const listeners = new Set<() => void>()
const pause = 5000
let lastTold = Number.NEGATIVE_INFINITY

/** Tells when the device has no room for what was to be written, whoever wrote it; once for writes that fail together. */
export function onDeviceFull(listener: () => void): void {
  listeners.add(listener)
}

/** For whoever sees a write fail: the user hears of it when a full device is the reason. */
export function tellIfFull(error: unknown): void {
  const isFull =
    fileErrorCode(error) === 'no-room' ||
    (error instanceof Error && ['NoRoom', 'QuotaExceededError'].includes(error.name))
  if (!isFull || Date.now() - lastTold < pause) return
  lastTold = Date.now()
  for (const listener of listeners) listener()
}
