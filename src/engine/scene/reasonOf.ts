import { network } from '@/platform/network'
import type { SceneFault, SceneLayer } from './types'

/** Of scripts that a layer needs, each browser in its own words. */
const unfetched = /dynamically imported|module script|script of a worker/i

/** Why a layer isn't there. Only what was read and makes no sense is damaged; what comes late, or not over the network, isn't. */
export function reasonOf(error: Error, { source }: Pick<SceneLayer, 'source'>): SceneFault['reason'] {
  const { name, message = '', code = fileCode.exec(message)?.[1] } = error as Error & { code?: string }
  if (/ktx2|basis/i.test(message)) return 'textures'
  if ('url' in source || name === 'NotFetched' || unfetched.test(message))
    return network.isReachable() ? 'silent' : 'offline'
  if (name === 'NotFound' || code === 'not-found') return 'missing'
  return code === 'no-answer' || code === 'busy' ? 'late' : 'damaged'
}

/** The drawing library hands on nothing of a failure but its text. */
const fileCode = /\(file: ([\w-]+)\)/
export const withFileCode = (error: Error & { code?: string }): Error =>
  error.code ? new Error(`${error.message} (file: ${error.code})`, { cause: error }) : error
