import type { RefObject } from 'react'
import type { LoadingHandle } from './Loading'

/** Says on a page that it is loading until `work` is done or has failed. */
export async function whileLoading<Answer>(
  frame: RefObject<LoadingHandle | null>,
  work: () => Promise<Answer>,
  text?: string,
): Promise<Answer> {
  frame.current?.setLoading(true, text)
  try {
    return await work()
  } finally {
    frame.current?.setLoading(false)
  }
}
