import type { CoworkEnvelope } from './MessageEnvelope'

/** What the conversation asks of a running cowork. */

export async function handleCowork(_envelope: CoworkEnvelope): Promise<void> {}

/** True once the user takes part. */
export async function joinCowork(_coworkId: string, _talkId: string): Promise<boolean> {
  return false
}

export async function leaveCowork(): Promise<void> {}

/** Ends one that was running when the application ended. */
export async function _closeCowork(): Promise<void> {}
