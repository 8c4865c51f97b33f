/*
 * Turns envelopes into the text for the broker and undoes the Base64 on arrival; both directions
 * ask the same `travelsEncoded`, so whatever one encodes the other decodes.
 */
import type { MessageEnvelope } from './MessageEnvelope'

interface Envelope {
  type: number
  message?: unknown
}

/** Texts of chats travel as Base64; all else as it is. */
const travelsEncoded = <Any extends Envelope>(envelope: Any): envelope is Any & { message: string } =>
  envelope.type < 10 && typeof envelope.message === 'string'

/** The text that goes to the broker. */
export function encoded(envelope: Envelope): string {
  if (!travelsEncoded(envelope)) return JSON.stringify(envelope)
  // `btoa` throws on characters above 255, so the text becomes UTF-8 bytes first, one letter each:
  // "é" gives C3 A9, then "w6k=".
  const bytes = new TextEncoder().encode(envelope.message)
  const letters = Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')
  return JSON.stringify({ ...envelope, message: btoa(letters) })
}

export function decoded(envelope: MessageEnvelope): MessageEnvelope {
  if (!travelsEncoded(envelope)) return envelope
  // `atob` throws on text that isn't Base64.
  const bytes = Uint8Array.from(atob(envelope.message), (letter) => letter.charCodeAt(0))
  return { ...envelope, message: new TextDecoder().decode(bytes) } as MessageEnvelope
}
