import { type DependencyList, useCallback, useEffect, useRef, useState } from 'react'
import { words } from '@/language'
import { tellFailure } from '@/utils/whyFailed'
import { newestReading } from './newestReading'

const tellUnread = (error: unknown) => tellFailure(words().Profile.GET_DATA_FAILED, error)

/**
 * What `read` answers, once it has: it begins when its owner opens and whenever one of `of` is another. The newest reading
 * holds, and none does after its owner has closed. Users hear of a failure, unless `tell` knows better what they miss.
 */
export function useRead<Answer>(
  read: () => Promise<Answer>,
  of: DependencyList,
  tell?: (error: unknown) => void,
  /** Stands for what can't be read. What was read of something else doesn't. */
  unread?: Answer,
) {
  const { reading, begin } = useReadings(read, tell)
  const [, , setAnswer] = reading
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names them
  useEffect(() => void begin(() => setAnswer(unread)), of)
  return reading
}

/** The same for a list, which is empty when it can't be read: its page then says that there is nothing. */
export const useReadList = <Entry>(read: () => Promise<readonly Entry[]>, of: DependencyList) =>
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names them
  useRead(read, of, undefined, [])

/** The same for those who say themselves when to read, such as each time a page comes to the front. */
export const useReading = <Answer>(read: () => Promise<Answer>, tell?: (error: unknown) => void) =>
  useReadings(read, tell).reading

function useReadings<Answer>(read: () => Promise<Answer>, tell = tellUnread) {
  const [answer, setAnswer] = useState<Answer>()
  const [readings] = useState(newestReading)
  const latest = useRef({ read, tell })
  latest.current = { read, tell }
  useEffect(() => readings.open(), [readings])
  const begin = useCallback(
    (failed?: () => void) =>
      readings.begin(
        () => latest.current.read(),
        setAnswer,
        (error) => {
          failed?.()
          latest.current.tell(error)
        },
      ),
    [readings],
  )
  /** When it fails, what was read before stays. */
  const readAgain = useCallback(() => begin(), [begin])
  return { begin, reading: [answer, readAgain, setAnswer] as const }
}

/** For what users don't miss: only the log has the failure. */
export const quietly = (failure: string) => (error: unknown) => console.warn(failure, error)
