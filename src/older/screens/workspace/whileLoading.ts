import type { RefObject } from 'react'
import type { ContainerHandle } from '@/components'

/** Covers a page until its work has ended, whichever way. A fault goes to the log, and the page stays as it is. */
export async function whileLoading(
  frame: RefObject<ContainerHandle | null>,
  work: () => Promise<unknown>,
  text?: string,
): Promise<void> {
  frame.current?.setLoading(true, text)
  try {
    await work()
  } catch (error) {
    console.warn(`A page can't go on: ${error}`)
  } finally {
    frame.current?.setLoading(false)
  }
}
