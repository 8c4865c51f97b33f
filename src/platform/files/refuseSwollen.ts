import { FileError } from './FileError'

/** Beyond this size, content that shrank more than so many times was made to fill the device. */
const suspect = { size: 2 ** 31, ratio: 200 }

/** The one limit for what any archive may unpack to. Both sizes are in bytes. */
export function refuseSwollen(packed: number, unpacked: number): void {
  if (unpacked > suspect.size && unpacked > suspect.ratio * packed)
    throw new FileError('too-large', `The archive of ${packed} bytes would unpack to ${unpacked}`)
}
