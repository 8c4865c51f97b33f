import type { UnknownAction } from '@reduxjs/toolkit'
import type { Done, Operation } from './Operation'

type Make<Payload> = (payload: Payload) => UnknownAction

/** An operation that only stores its payload. `missing` stands in when there is none. */
export function setter<Payload>(
  make: Make<Payload>,
  missing: NoInfer<Payload>,
): (payload?: Payload | null, done?: Done) => Operation
export function setter<Payload>(make: Make<Payload>): (payload: Payload, done?: Done) => Operation
export function setter<Payload>(make: Make<Payload>, missing?: Payload) {
  return (payload?: Payload | null, done?: Done): Operation =>
    async (dispatch) => {
      dispatch(make((payload ?? missing) as Payload))
      done?.()
    }
}
