import type { LanguagePack } from '@/language'
import { fileErrorCode } from '@/platform/files/FileError'

/** What the user misses when a step fails, as the catalogue calls it. */
export type Missing = Extract<
  keyof LanguagePack['Application'],
  | 'NO_STORAGE'
  | 'DEVICE_FULL'
  | 'FOLDERS'
  | 'DEFAULT_DATA'
  | 'ACCOUNTS'
  | 'SHARED_DATA'
  | 'WORKSPACE'
  | 'LANGUAGE'
>

export interface Step {
  /** Without one the user misses nothing. */
  gives?: Missing
  /** A rejection and the answer false both mean that it failed. */
  run(): unknown
}

/**
 * Runs the steps of the start one after the other, and answers what is missing at the end. No step can stop the others:
 * one that fails is passed over, and all together may take `timeLimit` milliseconds, after which none is waited for.
 */
export async function runSteps(steps: readonly Step[], timeLimit = 20_000): Promise<Missing[]> {
  const missing: Missing[] = []
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`The start takes longer than ${timeLimit} ms`)), timeLimit)
  })
  late.catch(() => {})
  for (const { gives, run } of steps) {
    try {
      const answer = await Promise.race([(async () => run())(), late])
      if (answer === false) throw new Error('It answered false')
    } catch (error) {
      console.error(`A step of the start failed${gives ? ` (${gives})` : ''}: ${error}`)
      if (gives) missing.push(fileErrorCode(error) === 'no-room' ? 'DEVICE_FULL' : gives)
    }
  }
  clearTimeout(timer)
  return [...new Set(missing)]
}
