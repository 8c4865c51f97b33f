import { useSyncExternalStore } from 'react'
import { CoworkSession } from '@/conversation'

/** A part of the running cowork, as it is at this moment. */
export const useCowork = <Part>(part: (session: typeof CoworkSession) => Part): Part =>
  useSyncExternalStore(CoworkSession.onChange, () => part(CoworkSession))
