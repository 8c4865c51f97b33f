import { allDone } from '@/platform/allDone'

/** Comes with news that listeners take into files of their own. */
export interface Following {
  /** Takes that work, so that whoever tells the news can wait for it. */
  until(work: Promise<unknown>): void
}

/** Tells such news. Settles when everybody has followed it, and rejects when somebody couldn't. */
export async function followed(tell: (following: Following) => void): Promise<void> {
  const works: Promise<unknown>[] = []
  tell({ until: (work) => works.push(work) })
  await allDone(works)
}
