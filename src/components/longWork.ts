import { GLOBAL } from '@/utils/GLOBAL'

export interface WorkSigns {
  /** Takes the share that is done, from 0 to 1. */
  onProgress: (share: number) => void
  signal: AbortSignal
}

/** Runs long work while the user sees how far it is and may stop it. What was stopped answers nothing. */
export async function longWork<Answer>(
  text: string,
  start: (signs: WorkSigns) => Promise<Answer>,
): Promise<Answer | undefined> {
  const stop = new AbortController()
  const onProgress = (share: number) =>
    GLOBAL.Loading?.setLoading(true, `${text} ${Math.floor(share * 100)}%`, { onCancel: () => stop.abort() })
  onProgress(0)
  try {
    return await start({ onProgress, signal: stop.signal })
  } catch (error) {
    if (!stop.signal.aborted) throw error
    return undefined
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
}
